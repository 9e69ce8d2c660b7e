/*
 * Sets up what outlives the scenes and keeps it running. Make builds canvas, interface camera and
 * a root object with the loaders, and adds LiveForEver last; OnCreated then resets shared state,
 * applies settings and makes the sound sources and text layers, and OnStarted brings up the
 * ZOBRSDKManager and waits for login data. From then on OnFrame looks after the title music, the
 * drifting chat and the escape key. Account changes arrive through ChangeAccount and wait for the
 * login window.
 */
#include "core/LiveForEver.h"

#include <future>

#include "core/Debuger.h"
#include "core/Settings.h"
#include "core/UtilTool.h"
#include "data/GameCache.h"
#include "data/GameData.h"
#include "data/PrefsService.h"
#include "engine/assets/bundle.h"
#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/base/faults.h"
#include "engine/device/device.h"
#include "engine/render/renderers.h"
#include "engine/scene/engine.h"
#include "engine/ui/interface.h"
#include "engine/ui/widgets.h"
#include "fight/flow/Fight.h"
#include "fight/hud/FightMenuUI.h"
#include "login/ChannelCallbacks.h"
#include "login/HttpServerUI.h"
#include "login/LoginUI.h"
#include "net/FightLinkUtil.h"
#include "net/LoginData.h"
#include "net/ZOBRSDKManager.h"
#include "startup/SceneFiles.h"
#include "ui/AssetBundleLoaderMgr.h"
#include "ui/AudioManager.h"
#include "ui/DialogKeys.h"
#include "ui/Loading.h"
#include "ui/ScreenScaleManager.h"
#include "ui/TishiExitUI.h"
#include "ui/UIFollow.h"

std::shared_ptr<LoginData> LiveForEver::GLoginData;

namespace {

const RegisterComponent<LiveForEver> registered;

constexpr int ExitOrder = 301;
constexpr float ScreenChatSpeed = 80;  // units a second

}  // namespace

void LiveForEver::Make() {
  TellFault = [](std::string_view place, const std::exception* fault) {
    // GetExceptionMsg is called just when logging is on and the player is logged in, as the
    // conditions are checked from left to right.
    return Debuger::EnableLog && FightLinkUtil::IsLogined && !UtilTool::GetExceptionMsg(fault, place).empty();
  };
  SceneFiles::Use();
  const Ref<SceneObject> canvas = Interface::MakeRoot();
  GameCache::Canvas = canvas->Get<Canvas>();
  GameCache::UIParent = canvas->Find("UIParent");
  GameCache::UIParent->Add<ScreenScaleManager>();
  const Ref<SceneObject> view = SceneObject::FindPath("UICamera");
  GameCache::UICamera = view->Get<Camera>();
  const Ref<SceneObject> root = SceneObject::Make("LiveForEver");
  // All three have to survive a scene change, since GameCache goes on pointing at the canvas and
  // the camera.
  for (const Ref<SceneObject>& kept : {canvas, view, root}) kept->KeepAcrossScenes();
  root->Add<AssetBundleLoaderMgr>();
  root->Add<AssetBundleLoaderEffectMgr>();
  root->Add<AssetBundleLoaderModelMgr>();
  root->Add<OCAssetBundleLoader>();
  root->Add<ZOBRSDKManager>();
  root->Add<UCCallbackMessage>();
  root->Add<MICallbackMessage>();
  // Comes last, because its OnCreated uses AssetBundleLoaderMgr::Instance and its OnStarted uses
  // ZOBRSDKManager::Instance.
  root->Add<LiveForEver>();
}

void LiveForEver::OnCreated() {
  Instance = this;
  // What bundles need is known for good once the first was read, so the update comes before it.
  AssetBundleLoaderMgr::Instance->SetEnabled(!isDownLoadResource);
  isNeedCheckTableData = false;
  progress = 0.12f;
  LoadMsg.clear();
  GLoginData = nullptr;
  // Whoever has a graphics card begins with the best pictures.
  if (!PrefsService::HasEffectLevel() && FineDrawing::IsCheap())
    PrefsService::SetEffectLevel(static_cast<int>(EffectLevel::高级));
  // Has to follow the choice above, so that a first start already runs with the level just picked;
  // a level saved earlier is left as it is.
  PrefsService::UseEffectLevel();
  Device::SetKeepAwake(true);
  GameData::Init();
  SelectServerID = PrefsService::GetServerId();
  PrefsService::SetBattleVoiceLevel(PrefsService::GetBattleVoiceLevel());

  // The leading colons are needed: inside this class AudioSource is also the name of a member,
  // which would hide the type.
  MusicSource = Object().Add<::AudioSource>();
  AudioSource = Object().Add<::AudioSource>();
  AudioManager::PlayOn(MusicSource, AudioSource);
  AudioManager::InitSet();

  NameAndTitles = SceneObject::Make("NameAndTitles", GameCache::UIParent);
  ScreenChats = SceneObject::Make("ScreenChats", GameCache::UIParent);
  for (const Ref<SceneObject>& layer : {NameAndTitles, ScreenChats}) {
    // Anchors from corner to corner tie each layer to the full area of its parent, also when that
    // changes its size.
    layer->Add<Rect>()->SetAnchors(Vec2(0), Vec2(1));
    layer->GetRect()->Fill();
  }
  NameAndTitles->Add<NamesApart>();
  constexpr int OverWindows = 11;
  // A canvas of its own gives the chat layer a sorting order, independent of its place among its
  // siblings.
  ScreenChats->Add<::Canvas>()->SetOrder(OverWindows);
}

void LiveForEver::OnStarted() {
  ZOBRSDKManager::Instance->Init();
  ZOBRSDKManager::Instance->InitADSDK();
  Run(WatiLoginData());
}

void LiveForEver::OnFrame() {
  // The flag is used up the first time that the source has no sound, so the tune is tried once,
  // even if it can't be loaded. While another sound is set, the flag stays untouched.
  if (!MusicSource->sound && std::exchange(first, false)) Run(PlayTitleMusic());
  // Moves the layer as a whole instead of each text: a frame of 0.02 seconds shifts it 1.6 units
  // to the left.
  if (ScreenChats->Active())
    ScreenChats->SetLocalPosition(ScreenChats->LocalPosition() - Vec3(ScreenChatSpeed * Time::Delta(), 0, 0));
  // DialogKeys::Answer comes first, so a key press that it handled doesn't open the menu or the
  // quit question as well. While Loading exists, escape does nothing here.
  if (DialogKeys::Answer() || !Keys::WentDown(Keys::Escape) || Loading::Instance) return;
  FightMenuUI::HasFight() ? FightMenuUI::Show() : AskToQuit();
}

void LiveForEver::AskToQuit() {
  // On SDK channels the question whether to quit is left to ExitGame.
  if (GameCache::IsSDK()) return ZOBRSDKManager::Instance->ExitGame();
  TishiExitUI::Show("是否确定退出游戏？", [] { Engine::Quit(); }, {}, "确定", "取消", ExitOrder);
}

// A tune takes longer to decode than a frame has.
Routine LiveForEver::PlayTitleMusic() {
  constexpr const char* Title = "main";
  Bundle* const builtIn = BuiltIn::Open();
  const std::optional<Bytes> bytes = builtIn ? builtIn->Raw(Title) : std::nullopt;
  if (!bytes) co_return;
  // The lambda takes its own copy of the bytes, so the thread doesn't depend on this routine's
  // variables. A future can't be copied; behind a shared pointer, the condition below can hold it
  // and still be copied.
  const auto decoded = std::make_shared<std::future<std::shared_ptr<Sound>>>(
      std::async(std::launch::async, [bytes = *bytes] { return Sound::Decode(bytes); }));
  // Asks with a wait of zero, once per check, because a plain get would block the frame until
  // decoding ends.
  co_await Until([decoded] { return decoded->wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
  const std::shared_ptr<Sound> sound = decoded->get();
  // Decoding took several frames, and other music may have been set meanwhile; that one keeps
  // playing. Data that can't be decoded ends here too.
  if (!sound || MusicSource->sound) co_return;
  sound->name = Title;
  MusicSource->sound = sound;
  MusicSource->loops = true;
  MusicSource->Play();
}

void LiveForEver::OnPaused() {
  // Outside a fight Now gives nothing, and the pause passes without effect.
  if (const Ref<Fight> fight = Fight::Now()) fight->referee->Away(true);
}

void LiveForEver::OnResumed() {
  if (const Ref<Fight> fight = Fight::Now()) fight->referee->Away(false);
}

void LiveForEver::OnDestroyed() {
  // These are static members that would hold their bundles beyond this object. Resetting gives up
  // GameCache's share; a bundle that others still share lives on until they let go.
  for (std::shared_ptr<Bundle>* const bundle :
       {&GameCache::AdImageAssetBundle, &GameCache::IconAssetBundle, &GameCache::ControllerAssetBundle,
        &GameCache::PaintTexturesAssetBundle, &GameCache::EquipsAssetBundle, &GameCache::TiresAssetBundle,
        &GameCache::ClothsAssetBundle, &GameCache::MonsterAssetBundle, &GameCache::ShoesAssetBundle,
        &GameCache::PendantsAssetBundle, &GameCache::DataAssetBundle, &GameCache::LuaScriptsAssetBundle})
    bundle->reset();
}

void LiveForEver::RandomRoomType() {}

void LiveForEver::DoAD() {
  const Ref<SceneObject> button = SceneObject::Make("DoAD", GameCache::UIParent->Parent());
  // Both anchors are the parent's top left corner, so the position below counts 110 units to the
  // right and 250 down from it.
  button->Add<Rect>()->SetAnchors(Vec2(0, 1), Vec2(0, 1));
  button->GetRect()->SetSizeDelta({200, 100});
  button->GetRect()->SetAnchoredPosition({110, -250});
  button->Add<Image>();
  button->Add<Button>()->clicked.Add(*this, [] { ZOBRSDKManager::Instance->ShowVideoAD(); });
  const Ref<SceneObject> label = SceneObject::Make("Text", button);
  label->Add<Rect>()->SetAnchors(Vec2(0), Vec2(1));
  label->GetRect()->Fill();
  label->Add<Text>()->Set("<color=black>加载广告</color>");
}

void LiveForEver::ChangeAccount(const std::string& message) {
  IsChangeAccount = true;
  accountMsg = message;
  // This channel logs in through its own SDK and doesn't use the message; the others take the user
  // from it, so it is stored before either routine starts.
  if (GameCache::runModel == RunModel::X7SY) {
    Debuger::Log("xiaoqi ChangeAccount");
    Run(Xiao7WaitChangeAccount());
  } else {
    Run(WaitChangeAccount());
  }
}

Routine LiveForEver::WaitLoginUI() {
  co_await Seconds(1);
  // Looks for the window after one second at the earliest and then waits without a limit, so the
  // login that follows finds LoginUI in place.
  co_await Until([] { return static_cast<bool>(LoginUI::Instance); });
}

Routine LiveForEver::WaitChangeAccount() {
  co_await WaitLoginUI();
  HttpServerUI::Show(ZOBRSDKManager::UserOf(accountMsg), std::string(Settings::ChannelPassword), accountMsg);
}

Routine LiveForEver::Xiao7WaitChangeAccount() {
  Debuger::Log("Xiao7WaitChangeAccount---");
  co_await WaitLoginUI();
  co_await NextFrame();
  Debuger::Log("xiaoqi ChangeAccount Login---");
  ZOBRSDKManager::Instance->Login();
}
