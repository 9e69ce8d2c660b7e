// How a battle royale ended for the own team: its place, the own grade, and everybody's deeds.
#pragma once

#include "engine/base/json.h"
#include "ui/UILogic.h"

class Image;
class Radar;
class Text;

// One player's deeds, as the settlement tells them: "role,kills,damage,seconds,place". What is missing is 0.
struct RoyaleDeeds {
  int role = 0, kills = 0, damage = 0, seconds = 0, place = 0;
  static std::vector<RoyaleDeeds> Read(std::string_view text);  // ";" between players

  struct Marks {
    float live = 0, kill = 0, hurt = 0;  // 0..100
    int grade = 1;                       // 1 to 4
  };
  Marks Rate(int teamPlace) const;  // below 1: by the own place alone
};

class DTSFightResult2ListItemMono : public UIMonoBase {
 public:
  Ref<Text> Name, Kill, Hurt, LiveTime;
  Ref<Image> EvaluateIcon;
  Ref<SceneObject> MyImg;
  FIELDS_AFTER(UIMonoBase, Name, Kill, Hurt, LiveTime, EvaluateIcon, MyImg)
  void Show(const RoyaleDeeds& deeds);
};

class DTSFightResult2Mono : public UIMonoBase {
 public:
  Ref<UIWrapper> BackBtn, Head;
  Ref<Text> Name, Rank, Radar0, Radar1, Radar2, Gold, Experience;
  Ref<Rect> Deeds, Got;  // the second in the first
  Ref<Radar> Chart;      // kills, damage, material, support, survival
  Ref<Image> Evaluate_Icon, Evaluate_Text;
  std::vector<Ref<DTSFightResult2ListItemMono>> TeamGroup;
  FIELDS_AFTER(UIMonoBase, BackBtn, Name, Rank, Radar0, Radar1, Radar2, Chart, Head, Evaluate_Icon, Evaluate_Text, Gold,
               Experience, Deeds, Got, TeamGroup)
};

class DTSFightResult2 : public UISingletonMono<DTSFightResult2, DTSFightResult2Mono> {
 public:
  static void Show(const Json& settlement);  // the first one counts
  void OnStarted() override;

 private:
  void ShowRewards(size_t rows);
  Json returnData;
};
