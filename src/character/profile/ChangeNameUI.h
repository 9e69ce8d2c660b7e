// Gives the player his first name, or another one. Closes only with a name the first time.
#pragma once

#include "ui/UILogic.h"

class InputField;

class ChangeNameMono : public UIMonoBase {
 public:
  Ref<Text> mTitle;
  Ref<InputField> InputName;
  Ref<UIWrapper> OK, Change, mClose;
  FIELDS_AFTER(UIMonoBase, mTitle, InputName, OK, Change, mClose)
};

class ChangeNameUI : public UISingletonMono<ChangeNameUI, ChangeNameMono> {
 public:
  static constexpr size_t LongestName = 23;  // bytes

  // `done` runs once he has the name.
  static void Show(const std::string& proposal = {}, std::function<void()> done = {});
  void OnStarted() override;

 private:
  void ProposeOne();
  void Confirm();
  void SendChangeName(const std::string& name);

  std::string proposal;
  std::function<void()> done;
  bool isFirst = false;
};
