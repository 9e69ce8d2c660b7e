// Pages of chips: choose one, name it, buy the next.
#pragma once

#include "ui/UILogic.h"

class InputField;
class UIWarpContent;

class RunePageSelItem : public UIMonoBase {
 public:
  Ref<Text> Name;
  Ref<UIWrapper> UnlockPageBtn, EditPageBtn, EditImg;  // buy the next one, rename, choose
  Ref<SceneObject> Sel;
  FIELDS_AFTER(UIMonoBase, Name, UnlockPageBtn, EditPageBtn, EditImg, Sel)
};

class RunePageSelMono : public UIMonoBase {
 public:
  Ref<UIWrapper> Back;
  Ref<UIWarpContent> Content;
  FIELDS_AFTER(UIMonoBase, Back, Content)
};

class RunePageSelUI : public UISingletonMono<RunePageSelUI, RunePageSelMono> {
 public:
  // The page that is shown now. Kind 1 shows the chosen one in the chips' screen; who leaves without one calls back.
  static void Show(int kind, int page, std::function<void(const std::string&)> callback);
  static void BuyPage();  // the next one; asks first
  void OnStarted() override;

 private:
  void Refresh();
  void FillRow(const Ref<SceneObject>& node, int index);
  void Choose(int page);
  int RuneType = 1, shown = 1;
  std::function<void(const std::string&)> callback;
};

class ModRunePageNameMono : public UIMonoBase {
 public:
  Ref<InputField> InputName;
  Ref<UIWrapper> CancelBtn, SureBtn;
  FIELDS_AFTER(UIMonoBase, InputName, CancelBtn, SureBtn)
};

class ModRunePageNameUI : public UISingletonMono<ModRunePageNameUI, ModRunePageNameMono> {
 public:
  static constexpr size_t LongestName = 14;  // characters
  static void Show(int page, const std::string& oldName, std::function<void(const std::string&)> action);
  void OnStarted() override;

 private:
  void Check(const std::string& text);  // when he has written something
  void Confirm();
  int page = 1;
  std::string oldName, newName;                    // the last one that passed, which is sent
  std::function<void(const std::string&)> action;  // with the new name
};
