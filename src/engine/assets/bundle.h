// A bundle: a zip archive of named assets in order, one of them the main one.
#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

struct AnimClip;
struct AnimController;
struct Mesh;
struct Sprite;
class Material;
class SceneObject;
class Sound;
class Texture;

using Bytes = std::vector<uint8_t>;

// Assets are shared: closing a bundle takes nothing away from those who still show its assets.
class Bundle {
 public:
  // Null, with a log line, when the file is missing, cut or no archive.
  static std::shared_ptr<Bundle> Open(const std::string& file);
  ~Bundle();

  const std::string& File() const { return file; }
  const std::vector<std::string>& Names() const { return names; }  // in the archive's order
  const std::string& MainName() const;
  // Names are found whatever their case, with or without the ending; an empty name is the main asset. Null, with a log
  // line, when there is none or it can't be read. The same asset is handed out again while somebody holds it.
  template <class T>
  std::shared_ptr<T> Load(std::string_view name = {});
  std::string Text(std::string_view name = {});  // empty when missing
  Bytes Raw(std::string_view name = {});
  bool Has(std::string_view name) const;

 private:
  struct Archive;
  Bundle() = default;
  std::string file;
  std::vector<std::string> names;
  std::unique_ptr<Archive> archive;
};
template <>
std::shared_ptr<SceneObject> Bundle::Load(std::string_view);  // a template to copy
template <>
std::shared_ptr<Texture> Bundle::Load(std::string_view);
template <>
std::shared_ptr<Sprite> Bundle::Load(std::string_view);
template <>
std::shared_ptr<Sound> Bundle::Load(std::string_view);
template <>
std::shared_ptr<Mesh> Bundle::Load(std::string_view);
template <>
std::shared_ptr<Material> Bundle::Load(std::string_view);
template <>
std::shared_ptr<AnimClip> Bundle::Load(std::string_view);
template <>
std::shared_ptr<AnimController> Bundle::Load(std::string_view);

// A bundle that is read on a thread of its own.
class BundleRequest {
 public:
  static BundleRequest Start(const std::string& file);
  bool Done() const;
  float Progress() const;
  std::shared_ptr<Bundle> Result() const;  // null when it failed

 private:
  struct State;
  std::shared_ptr<State> state;
};

// Assets that are built into the application, by their path without ending: "PreUI/TishiSelect".
class BuiltIn {
 public:
  template <class T>
  static std::shared_ptr<T> Load(std::string_view path);
  static std::string Text(std::string_view path);
  static bool Has(std::string_view path);
};
template <>
std::shared_ptr<SceneObject> BuiltIn::Load(std::string_view);
template <>
std::shared_ptr<Texture> BuiltIn::Load(std::string_view);
template <>
std::shared_ptr<Sprite> BuiltIn::Load(std::string_view);
template <>
std::shared_ptr<Sound> BuiltIn::Load(std::string_view);
