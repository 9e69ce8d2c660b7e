// A bundle: a zip archive of named assets in order, one of them the main one.
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/base/fields.h"

using Bytes = std::vector<uint8_t>;

// Assets are shared: closing a bundle takes nothing away from those who still show its assets.
class Bundle {
 public:
  // Null, with a log line, when the file is missing, no archive or damaged anywhere.
  static std::shared_ptr<Bundle> Open(const std::string& file);
  ~Bundle();
  struct Archive;

  const std::string& File() const { return file; }
  const std::vector<std::string>& Names() const { return names; }  // in the archive's order
  const std::string& MainName() const;
  // Names are found whatever their case, with or without the ending; an empty name is the main asset. What the bundle
  // doesn't hold is looked for in the other open bundles, the ones it depends on. Null, with a log line, when there is
  // none or it can't be read. The same asset is handed out again while somebody holds it.
  template <class T>
  std::shared_ptr<T> Load(std::string_view name = {}) {
    return std::static_pointer_cast<T>(LoadAny(TypeName<T>(), name));
  }
  std::string Text(std::string_view name = {});  // empty when missing
  std::optional<Bytes> Raw(std::string_view name = {});
  bool Has(std::string_view name) const { return Find(name) >= 0; }
  // From now on its assets stay as long as itself: windows that come and go share them.
  void KeepAssets();
  // The same by the name of the type.
  std::shared_ptr<void> LoadAny(std::string_view type, std::string_view name);

 private:
  friend class BundleRequest;
  friend class BuiltIn;
  // Reading works on any thread; only announced bundles are seen by others.
  static std::shared_ptr<Bundle> Prepare(const std::string& file);
  static std::shared_ptr<Bundle> Announce(std::shared_ptr<Bundle> bundle);
  Bundle();
  void MakeAhead();
  int Find(std::string_view name) const;
  std::optional<Bytes> Read(int index);
  std::shared_ptr<void> Remember(std::weak_ptr<void>& known, const std::shared_ptr<void>& asset);

  std::string file;
  std::vector<std::string> names;
  std::unordered_map<std::string, int> places;  // by lower-case name, with and without the ending
  std::unique_ptr<Archive> archive;
  std::map<std::string, std::weak_ptr<void>> loaded;   // by type and name
  std::map<std::string, std::shared_ptr<void>> ahead;  // the same, until they are asked for
  std::optional<std::vector<std::shared_ptr<void>>> kept;
  std::vector<std::string> beingMade;  // the same, the innermost last
};

// How a kind of asset is made from its file's bytes. One line in the .cpp of the module that knows the kind:
//   static const AssetParser<Sound> parser([](const Bytes& bytes, const std::string& name, Bundle&) { ... });
using ParseAsset = std::shared_ptr<void> (*)(const Bytes& bytes, const std::string& name, Bundle& bundle);
void AddAssetParser(std::string_view type, ParseAsset parse);
template <class T>
struct AssetParser {
  explicit AssetParser(ParseAsset parse) { AddAssetParser(TypeName<T>(), parse); }
};
// Files with this ending become such assets on the thread that reads their bundle. Their parser looks at nothing but
// the bytes.
struct MadeAhead {
  MadeAhead(std::string_view ending, std::string_view type);
};

// A bundle that is read on a thread of its own.
class BundleRequest {
 public:
  // `otherwise`: another copy, for when the first is broken.
  static BundleRequest Start(const std::string& file, const std::string& otherwise = {});
  bool Done() const;
  float Progress() const;
  std::shared_ptr<Bundle> Result() const;  // null when it failed
  static int UnderWay();                   // how many are being read now

 private:
  struct State;
  std::shared_ptr<State> state;
};

// Assets that are built into the application, by their path without ending: "PreUI/TishiSelect".
class BuiltIn {
 public:
  static void ReadAhead();  // on a thread of its own, for whoever asks first
  template <class T>
  static std::shared_ptr<T> Load(std::string_view path) {
    Bundle* bundle = Open();
    return bundle ? bundle->Load<T>(path) : nullptr;
  }
  static std::string Text(std::string_view path);
  static bool Has(std::string_view path);
  static Bundle* Open();  // null when the application was not installed whole

 private:
  static std::string File();
};
