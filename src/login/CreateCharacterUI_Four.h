// Where a new account makes its character: boy or girl, skin and eyes.
#pragma once

#include <array>

#include "engine/scene/tween.h"
#include "ui/UILogic.h"

class Toggle;

class CreateCharacterUI_Four : public UISingleton<CreateCharacterUI_Four> {
 public:
  CreateCharacterUI_Four() { UIType = UITypes::界面; }
  static void Show();

  void SocketCreateCharactor();  // the character as it is; once
  void ChangeSkinColor(int skinIndex);
  void ChangeEyeColor(int colorIndex);
  void OnStarted() override;
  void OnFrame() override;

 private:
  // A row of colours, and where the character stands while one is chosen.
  struct Row {
    const char* panel;
    int CreateCharacterUI_Four::* chosen;
    void (CreateCharacterUI_Four::*change)(int index);
    Vec3 place;
    float scale;
  };
  static const Row Rows[2];

  void ShowChoosSex();
  void ShowColours(const Row& row);
  void InitPlayer(int sex);
  void Choose(int newSex);
  void BringForward(const Vec3& place, float scale);
  Ref<SceneObject>& Player(int of) { return of == 1 ? boyplayer : girlplayer; }

  int sex = 2, skinColorIndex = 1, eyeColorIndex = 0;
  Ref<SceneObject> boyplayer, girlplayer;
  Tween moveTweener;
  bool isCreate = false;  // was sent
};
