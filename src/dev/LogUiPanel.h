// A developer's text over everything, made at the first use. Patch scripts are tried out on its other members.
#pragma once

#include <functional>
#include <map>

#include "engine/base/names.h"
#include "engine/scene/component.h"

class Text;

ENUM(EnumTest, Enum0, 枚举类型1, 枚举类型2, Enum3, Enum4)

class LogUiPanel : public Component {
 public:
  static LogUiPanel& GetInstance();
  void OutPutLog(std::string_view str, bool isAdditive);
  void DeleteGo();
  void OnFrame() override;

  using FuncTest = std::function<Vec3(int a, float b, Vec3 c)>;
  int TestInt = 10;
  float TestFloat = 3.15926f;
  EnumTest mEnum = EnumTest::枚举类型1;
  std::vector<Vec3> TestList;
  std::map<int, Vec3> TestMap;
  FuncTest TestFunc;
  Event<int, float, Vec3> TestEvent;
  std::string HotFixFunc();
  void HotFixUtil();
  void DoTest();
  FIELDS(TestInt, TestFloat, mEnum, TestList)

 private:
  Routine WaitTest();
  Ref<Text> label;
};
