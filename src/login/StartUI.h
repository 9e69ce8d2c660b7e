// The first screen: how far the start is, and in test builds which server to use.
#pragma once

#include "engine/scene/routine.h"
#include "ui/UILogic.h"

class Image;
class Text;

class StartUIMono : public UIMonoBase {
 public:
  Ref<Image> mFilled;
  Ref<Text> mTips;
  Ref<Rect> mAnimatorRect;  // runs along the bar
  FIELDS_AFTER(UIMonoBase, mFilled, mTips, mAnimatorRect)
};

class StartUI : public UISingletonMono<StartUI, StartUIMono> {
 public:
  StartUI() { UIType = UITypes::界面; }
  static void Show();  // built into the application
  // A row for each game server; a press selects it, hides the list and calls.
  static void FillServerList(Ref<UIWrapper> list, std::function<void()> chosen);
  // One message with one way on; waits until it is gone. `agreed`: it was not just closed.
  static Routine Ask(std::string message, std::string button, bool* agreed = nullptr);
  bool Warns() const { return !warning.Done(); }  // about playing too long, and nobody has read it yet
  void OnStarted() override;
  void OnFrame() override;

 private:
  void CreateServerList();
  void SetSelectServer();
  void Begin(int server);
  Routine ExitWarn();
  Running warning;
};
