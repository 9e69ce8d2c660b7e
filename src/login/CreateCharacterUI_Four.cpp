/*
 * Makes the character of a new account: a boy and a girl model are loaded side by side and share
 * one skin and one eye choice, while the sex picks which of them stands in view. Button and colour
 * clicks end in the same step, which moves the chosen model to a place and scale. Confirming hands
 * sex and colour indexes to the login in progress, which sends them along with its socket login.
 * The window depends on that login and closes as soon as a frame finds it gone.
 */
#include "login/CreateCharacterUI_Four.h"

#include "core/Debuger.h"
#include "core/SettingUtil.h"
#include "data/CombatRows.h"
#include "data/GameCache.h"
#include "data/PrefsService.h"
#include "engine/base/json.h"
#include "engine/ui/widgets.h"
#include "figures/PersonColorController.h"
#include "login/HttpServerUI.h"
#include "net/LoginServiceManager.h"
#include "ui/AudioManager.h"
#include "ui/CharacterModel.h"
#include "ui/Msg.h"
#include "ui/RTTManager.h"

namespace {
constexpr int Boy = 1, Girl = 2;
// Face lies 126 lower than Standing and goes with a larger scale, so the head comes into view
// while eyes are chosen. Parked is 800 below Standing, where the model not chosen waits.
constexpr Vec3 Standing{-190, -200, -200}, Face{-190, -326, -200}, Parked{-190, -1000, -200};
constexpr float StandingScale = 220, FaceScale = 280;
constexpr float MoveTime = 0.5f;  // seconds
}  // namespace

// Member pointers let ShowColours serve both rows. The table is static, so handlers may keep a
// reference to their row.
const CreateCharacterUI_Four::Row CreateCharacterUI_Four::Rows[] = {
    {"BackImageSkin", &CreateCharacterUI_Four::skinColorIndex, &CreateCharacterUI_Four::ChangeSkinColor, Standing,
     StandingScale},
    {"BackImageEye", &CreateCharacterUI_Four::eyeColorIndex, &CreateCharacterUI_Four::ChangeEyeColor, Face, FaceScale},
};

void CreateCharacterUI_Four::Show() {
  Open("createcharacterui", {}, {.once = true}, [] {
    Msg::ShowMsgErr("界面加载失败，请重试");
    if (HttpServerUI::Instance) HttpServerUI::Instance->Close();
  });
}

void CreateCharacterUI_Four::OnStarted() {
  ShowChoosSex();
  for (const Row& row : Rows) ShowColours(row);
  (*Window())["SureBtn"]->BindClick([this] { SocketCreateCharactor(); });
}

void CreateCharacterUI_Four::ShowChoosSex() {
  InitPlayer(Girl);
  InitPlayer(Boy);
  (*Window())["BoyBtn"]->BindClick([this] { Choose(Boy); });
  (*Window())["GirlBtn"]->BindClick([this] { Choose(Girl); });
  Choose(Girl);
}

void CreateCharacterUI_Four::InitPlayer(int of) {
  CharacterLook look;
  look.sex = of;
  // The starting clothes are in row 101 for the boy and 102 for the girl; without the row the look
  // keeps its default clothes.
  if (const Hero* const start = GameCache::HeroDatas.Find(100 + of)) {
    look.worn = {.TireID = start->TireId, .ClothID = start->ClothId, .ShoesID = start->ShoesId};
  }
  look.body = of == Boy ? RTTManager::DefHairColorBoy : RTTManager::DefHairColorGirl;
  look.characterColor = skinColorIndex;
  look.eyeColor = eyeColorIndex;
  CharacterModel::Make(*this, look, [this, of](Ref<SceneObject> model) {
    // Without a model Player(of) stays empty, which the other functions check before they touch
    // it.
    if (!model) return;
    Player(of) = model;
    model->SetParent(Object(), Keep::Local);
    model->SetLayerBelow(SettingUtil::uiLayer);
    model->Walk([](SceneObject& part) {
      if (part.Name() == "Tank") part.SetActive(false);  // who never fought has none
      return true;
    });
    model->SetLocalEuler({0, 180, 0});
    model->SetLocalPosition(Parked);
    model->SetLocalScale(StandingScale);
    // Choose may have run while this model was still loading and found nothing to move, so the
    // chosen one comes forward here.
    if (of == sex) BringForward(Standing, StandingScale);
  });
}

void CreateCharacterUI_Four::Choose(int newSex) {
  sex = newSex;
  for (const auto& [name, of] : {std::pair("BoyBtn", Boy), {"GirlBtn", Girl}}) {
    const Ref<UIWrapper> button = (*Window())[name];
    (*button)["ActiveImg"]->SetShow(of == sex);
    (*button)["Img"]->SetShow(of != sex);
    // Both are parked first: the former choice leaves at once, and the new one rises from below.
    if (Player(of)) {
      Player(of)->SetLocalPosition(Parked);
      Player(of)->SetLocalScale(StandingScale);
    }
  }
  BringForward(Standing, StandingScale);
}

void CreateCharacterUI_Four::BringForward(const Vec3& place, float scale) {
  // The running move may belong to the other model and would pull it back out of its parking
  // place.
  moveTweener.Kill();
  const Ref<SceneObject> player = Player(sex);
  if (!player) return;
  Tween::Scale(player, scale, MoveTime);
  moveTweener = Tween::MoveLocal(player, place, MoveTime);
}

void CreateCharacterUI_Four::ShowColours(const Row& row) {
  const bool isSkin = row.chosen == &CreateCharacterUI_Four::skinColorIndex;
  Debuger::Log("{}:{}", isSkin ? "肤色skinColorIndex" : "瞳孔eyeColorIndex", this->*row.chosen);
  // The length of eyeColors counts for both rows, so the skin tables need at least as many
  // entries. Index 0 is the widget Color1.
  for (int i = 0; i < static_cast<int>(std::size(SettingUtil::eyeColors)); ++i) {
    const Ref<UIWrapper> swatch = (*Window())[Format("{}/Color{}", row.panel, i + 1)];
    (*swatch)["ColorEnter"]->SetImageColor((isSkin ? SettingUtil::skinColors : SettingUtil::eyeColors)[i]);
    const Ref<Toggle> toggle = swatch->Get<Toggle>();
    // Set before the handler is added, so the starting choice makes no sound and moves nothing.
    toggle->Set(i == this->*row.chosen);
    toggle->changed.Add(*this, [=, this, &row](bool on) {
      if (!on) return;
      AudioManager::PlayAudio(AudioName::点击);
      this->*row.chosen = i;
      (this->*row.change)(i);
      BringForward(row.place, row.scale);
    });
  }
}

// Both models are coloured, so the choice survives a change of sex. The model takes
// skinTrueColors, the swatch skinColors.
void CreateCharacterUI_Four::ChangeSkinColor(int skinIndex) {
  for (const Ref<SceneObject>& player : {boyplayer, girlplayer})
    if (player) player->Get<PersonColorController>()->LoadSkinColor(SettingUtil::skinTrueColors[skinIndex]);
}

void CreateCharacterUI_Four::ChangeEyeColor(int colorIndex) {
  for (const Ref<SceneObject>& player : {boyplayer, girlplayer})
    if (player) player->Get<PersonColorController>()->LoadEyeColor(SettingUtil::eyeColors[colorIndex]);
}

// A login that ended leads back to the account.
void CreateCharacterUI_Four::OnFrame() {
  if (!HttpServerUI::Instance) Close();
}

void CreateCharacterUI_Four::SocketCreateCharactor() {
  // The login is tested first, so a click without one doesn't use up the single sending.
  if (!HttpServerUI::Instance || std::exchange(isCreate, true)) return;
  const auto text = [](int number) { return std::to_string(number); };
  HttpServerUI::Instance->LoginConnect(
      Json::Of({{"sex", text(sex)}, {"cc", text(skinColorIndex)}, {"ec", text(eyeColorIndex)}}));
  LoginServiceManager::SubmitStatusToServer(SubmitStatus::创建角色成功);
  PrefsService::SetZhucheng2D(0);
}
