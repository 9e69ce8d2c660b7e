// The screen of every fight but battle royale: the clock, who fights, how it stands, and the controls.
#pragma once

#include "engine/base/json.h"
#include "fight/hud/FightBaseUI.h"

class RoomUserInfo;
struct QxColor;

class FightingUI : public FightBaseUI {
 public:
  static inline Ref<FightingUI> Instance;
  // Waits beside the screen until the fight begins.
  static void Show();

  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;

  void MoveToScreen() override;
  void MoveToOut() override;
  void StartLoadHeadImages() override;
  void FinishFight() override;  // the results follow
  void ShowResult(const Json& content) override;
  bool IsEnding() const override { return ends && !isFinished; }
  bool HasResult() const override;
  // The own fighter poses before the map, on which everybody stands still. `action` follows.
  Routine EndFightUI(bool isWin, std::function<void()> action);
  static void LookFromAbove(float halfHeight);  // metres that are seen
  void ActivtSkill() override;
  void PlaceBlocks();   // map, heads and scores, as the player chose
  void CloseUIJoyOp();  // who sits in a cannon can't walk
  void OpenUIJoyOp();
  void SetMaiChongSec();  // while the pulse weapon fires
  void StartFightEffect();
  void HideAllUI();             // for lessons, which show one thing after the other
  void OnInitWithWatchStyle();  // who only looks on has nothing to press

  bool IsGameTimeOver() const override;

  void DLDUpdateKill(int seat, int kills);  // brawls

  // Of single kinds of fights, in FightingModes.cpp
  void TransportUIInit(int leftValue, int rightValue, const QxColor& leftColor, const QxColor& rightColor);
  void ChangeMarkText(int leftValue, int rightValue);  // percent that each side still has to push
  void TakeModUIInit();                                // areas
  void RefreScore();
  void ShowHeld(float left, float right);  // 0..1 of the area
  void InitWithFightStyle();               // balloons
  void UpdateScoreUI(int leftScore, int rightScore);
  void InitTuitaStyle();  // towers
  void TuitaLoadFullEnergyEff();
  void UpdateTuitaStyle();
  void InitPVEUI();             // levels
  void InitShizhanXunlianUI();  // the training's last part
  int ReliveChange() const;
  void SetReliveChange(int lives);  // up to 6
  void ShowPvEGoldCount();
  void ShowGuards(int left);
  void ShowBoss(const std::string& name, float left);  // 0..1; 0: it is gone
  void InitDabachangUI();                              // the shooting range
  void ChangeDabachangWeaponImg(int item);
  void ShowDamage(Vec3 place, float damage, bool fells);

 protected:
  void Init() override;
  template <class Screen>
  static void OpenAs();
  virtual int PlaceOfHead(const RoomUserInfo& seat) const;
  void CloseUp();  // where nobody jumps far, the small buttons beside the map take that one's place

 private:
  void UpdateFightTimeUI();
  void OnlyTenSecond();
  void WaitGuiderFenshuClose();  // the time is up
  void GoFinishFight();
  void OnlyOneMinute();
  void TellWhoIsNear();                                    // to the kills that win
  void TellWhoIsFirst();                                   // brawls
  void ShowCrown(const Ref<PlayerControllerManager>& on);  // nobody: it is gone
  Routine WaitContent();
  void EachSecond();
  void UpdatePersonalWarStituationUI();  // what the player has done so far
  void UpdateMoScoreUI();
  void UpdateReliveTime();
  void TellLead(int left, int right);
  void ShowGrenadeTip();
  void LoadHeadImages();
  void ShowMap();
  void ShowHead(PlayerControllerManager& fighter, const RoomUserInfo& seat);

  Ref<UIWrapper> UIHead, UIDLDHead, UITime, UIRightTop, UIReliveTime, UIGold, UIShop;
  Json _jContent;                                  // how it ended, as the server says
  bool ends = false, isFinished = false;           // the banner plays; it has
  bool isOneMinute = false, _isCountDown = false;  // the last minute, and the last ten seconds, have begun
  double lastUpdateTime = -1, leadTold = 0;
  double tuitaLastUpdateTime = -1;  // of what is left of the towers
  int lead = 0;                     // who has it: 1 the left side, -1 the right one
  int first = 0;                    // in a brawl: who has beaten most; 0: nobody alone
  Ref<SceneObject> crown;
  int nearest = 0;  // the last one of whom was said that he has nearly won
  int reliveChange = 3;
  float bombTime = 15;  // seconds until the grenade draws attention to itself
};

template <class Screen>
void FightingUI::OpenAs() {
  OpenWindow("fightpanel", ComponentTypeOf<Screen>(),
             [](UILogic& screen) { BInstance = static_cast<FightingUI*>(&screen); }, {}, {});
}
