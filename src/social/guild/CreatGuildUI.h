// Founding a guild, and how it takes people in.
#pragma once

#include "ui/UILogic.h"

class InputField;
class Text;

// Who applies joins at once, or is looked at first. A part of two dialogs.
class JoinModeMono : public UIMonoBase {
 public:
  Ref<UIWrapper> AtOnce, Artificial;
  Ref<SceneObject> AtOnceSelect, ArtificialSelect;
  FIELDS_AFTER(UIMonoBase, AtOnce, Artificial, AtOnceSelect, ArtificialSelect)

  void OnStarted() override;
  void Choose(int mode);
  int Mode() const { return mode; }  // 1 at once, 0 after a look

 private:
  int mode = 1;
};

class CreatGuildUIMono : public UIMonoBase {
 public:
  Ref<InputField> InputField1, InputField2;  // name, motto
  Ref<JoinModeMono> mMode;
  Ref<UIWrapper> OK, Close;
  Ref<Text> mPrize;
  FIELDS_AFTER(UIMonoBase, InputField1, InputField2, mMode, OK, Close, mPrize)
};

class CreatGuildUI : public UISingletonMono<CreatGuildUI, CreatGuildUIMono> {
 public:
  static void Show();
  void OnStarted() override;

 private:
  void Confirm();
};

class ChangeApplyUIMono : public UIMonoBase {
 public:
  Ref<JoinModeMono> mMode;
  Ref<UIWrapper> OK, Close;
  FIELDS_AFTER(UIMonoBase, mMode, OK, Close)
};

class ChangeApplyUI : public UISingletonMono<ChangeApplyUI, ChangeApplyUIMono> {
 public:
  static void Show();
  void OnStarted() override;
};
