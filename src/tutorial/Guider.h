// A hint over everything else: the screen darkens but for one place, with an arrow and a word on it. What lies in that
// place can still be pressed.
#pragma once

#include "engine/base/json.h"
#include "ui/UILogic.h"

class Text;
struct GuiderData;

class GuiderMono : public UIMonoBase {
 public:
  std::vector<Ref<UIWrapper>> mDark;  // left, right, above and below the hole
  Ref<SceneObject> Circle, Arrow, TextBG;
  Ref<Text> GuiderText;
  FIELDS_AFTER(UIMonoBase, mDark, Circle, Arrow, TextBG, GuiderText)
};

class Guider : public UISingletonMono<Guider, GuiderMono> {
 public:
  enum class End : uint8_t { Pressed, Closed };  // what was shown, or somewhere else
  using Done = std::function<void(End)>;
  static void Show(const GuiderData& row, Ref<SceneObject> node, Done done = {});  // on the node, or where the row says
  static void Show(Ref<SceneObject> node, const std::string& text, Done done = {});
  static bool ShowHint(int row);                              // of the table of hints; false: there is none
  static Ref<SceneObject> BringIn(std::string_view control);  // of the fight's screen; empty when there is none

  // The steps that tables name by a number. False: there is none.
  static bool Call(int scriptNo, const Json& args = {});  // none needs any
  static Routine DoGuiderScript(int ScriptName);          // in the next frame

  void OnStarted() override;
  void OnFrame() override;

 private:
  // How touches are taken. Free goes with one beside the hole, a plain word with any.
  enum Force : uint8_t { Free = 0, Forced = 1, Word = 2, Dark = 3 };
  void InitHole();
  void ClickCollider();
  void Finish(End end);

  int force = Free;
  std::string text, script, trigger;  // what follows a touch in the hole, and what comes with the hint
  bool follows = false;
  Ref<SceneObject> node;  // what the hole follows, if it does; without it the hint goes
  Rectangle hole;         // in units of the interface
  std::optional<Vec2> textPlace;
  std::optional<Vec3> arrow;  // its place and its turn in degrees
  Done done;
  bool isOver = false;
};
