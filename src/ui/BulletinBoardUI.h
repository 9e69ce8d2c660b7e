// The notice board of the login: texts and pictures one below the other.
#pragma once

#include "ui/UILogic.h"

class Texture;

class BulletinBoardUI : public UISingleton<BulletinBoardUI> {
 public:
  // Each entry: "1#text&2#picture.png", one of them, or a plain text.
  static void Show(const std::vector<std::string>& BulletinItem);
  void OnStarted() override;

  // Set by others: where pictures come from, with "/" at its end; where their copies are kept; whether the lobby is
  // open.
  static inline std::string pictureUrl, pictureFolder;
  static inline bool (*isLobbyOpen)() = nullptr;

 private:
  Routine LayOut(std::shared_ptr<SceneObject> source);
  std::vector<std::string> BulletinItems;
};
