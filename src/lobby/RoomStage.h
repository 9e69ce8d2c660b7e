// What the windows of rooms have in common: members on a stage far below every map, a plate with the name of each, a
// clock, and a choice of chips.
#pragma once

#include <vector>

#include "ui/UILogic.h"

class Camera;
class Image;
class RoomUserInfo;
class Text;
struct CharacterRunePage;

// The name plate of a seat.
class RoomInfoUserInfoMono : public UIMonoBase {
 public:
  Ref<Text> InfoName;
  Ref<UIWrapper> InfoReady, InfoOwner;
  Ref<Image> InfoImage;
  FIELDS_AFTER(UIMonoBase, InfoName, InfoReady, InfoOwner, InfoImage)

  void SetUserInfo(const RoomUserInfo& seat, const Colour& colour, float ownerAside);  // the crown's way from the name
};

// A page of chips.
class RoomRuneItemMono : public UIMonoBase {
 public:
  Ref<Text> RuneName;
  Ref<SceneObject> SelectImg;  // it counts in fights
  FIELDS_AFTER(UIMonoBase, RuneName, SelectImg)
};

// An empty stand of a brawl: a touch leads there. Fingers reach it through the interface in front of the stage.
class LuanDouChangeLoc : public UIMonoBase {
 public:
  int Loc = 1;             // its seat
  bool HasPerson() const;  // then nobody can press it
  void OnCreated() override;
  FIELDS_AFTER(UIMonoBase, Loc)
};

// What all their views bind.
class RoomMono : public UIMonoBase {
 public:
  Ref<UIWrapper> BagBtn, RuneBtn, ChatBtn;
  Ref<UIWrapper> Time, _originText, _shadowText;  // the clock: its background, its number, and what grows out of that
  Ref<UIWrapper> RuneSelect, RuneCloseBtn;
  Ref<Text> RuneTypeCnText;
  Ref<SceneObject> ui_mod;  // what stands on the stage
  FIELDS_AFTER(UIMonoBase, BagBtn, RuneBtn, ChatBtn, Time, _originText, _shadowText, RuneSelect, RuneCloseBtn,
               RuneTypeCnText, ui_mod)

  void HeartBeat(int seconds) const;
  std::vector<CharacterRunePage> ListRunes() const;  // those one can choose; the label tells which counts
  static int UsedRunePage();
};

class RoomStage {
 protected:
  void InitPosAndRotation();
  // `height` of its ground in the world. What the template has for the stage moves there.
  void CreatePlatform(const char* name, float height, const RoomMono& view);
  void DestroyPlatform();
  void StandOnSide(SceneObject& figure, const RoomUserInfo& seat) const;
  static void StandOn(const Ref<SceneObject>& stand, SceneObject& figure);  // of a brawl
  static void PaintStands(const std::vector<Ref<SceneObject>>& stands);     // seat 1 first
  static void ShowFreeStands(const std::vector<Ref<LuanDouChangeLoc>>& places);
  static void SetBgColor(const RoomMono& view, const Colour& left, const Colour& right);

  Ref<SceneObject> _platformObj;                   // the stage's root
  Ref<SceneObject> _leftPlatform, _rightPlatform;  // on which both sides stand
  Ref<Camera> cam;
  std::vector<Vec3> _playerLeftPos, _playerRightPos;
};
