// Talents: what each gives now and at its next level. They are raised for talent points, which come with levels.
#pragma once

#include "ui/UILogic.h"

struct Innate;

class InnateItemMono : public UIMonoBase {
 public:
  Ref<Image> Icon;
  Ref<Text> Name, level;
  Ref<SceneObject> Select;
  FIELDS_AFTER(UIMonoBase, Icon, Name, level, Select)
};

// The talents that one role level opens.
class InnateRowMono : public UIMonoBase {
 public:
  Ref<Text> OpenMsg;
  std::vector<Ref<InnateItemMono>> Items;
  FIELDS_AFTER(UIMonoBase, OpenMsg, Items)
};

class InnateUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> CloseBtn, UpGrade;
  Ref<SceneObject> Content;  // with one row to copy
  Ref<Text> Value;           // talent points
  Ref<Image> Icon;
  Ref<Text> ProName, Level, Msg, CurLevel, NextLevel, NeedInnate, NeedMoney, UpGradeText;
  FIELDS_AFTER(UIMonoBase, CloseBtn, UpGrade, Content, Value, Icon, ProName, Level, Msg, CurLevel, NextLevel,
               NeedInnate, NeedMoney, UpGradeText)
};

class InnateUI : public UISingletonMono<InnateUI, InnateUIMono> {
 public:
  InnateUI() { UIType = UITypes::界面; }
  static void Show();
  void OnStarted() override;

 private:
  void UpdateGrade();
  void UpdateListItem(const InnateRowMono& row, int level, int i);  // the i-th talent of a level, from 1 on
  void UpdateInfo(const Innate& talent);
  void Raise();
  int chosen = 0;
};
