/*
 * Opens dialogs, messages, full-screen windows and lists, and checks what they show, whom they
 * answer and what stays behind. Most windows come from bundles, so a test first waits for the
 * Instance and then lets some seconds run for the opening animation before it presses anything.
 * Nodes are found by their paths under Canvas/UIParent, which makes the names in the templates
 * part of what is tested. The last tests fill the tables by hand and take pictures of the windows.
 */
#include <thread>

#include "core/LiveForEver.h"
#include "data/ArtResource.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/Role.h"
#include "data/TextRows.h"
#include "engine/assets/bundle.h"
#include "engine/assets/files.h"
#include "engine/assets/templates.h"
#include "engine/device/device.h"
#include "engine/ui/widgets.h"
#include "tests/Fixture.h"
#include "tests/HostProcess.h"
#include "ui/AssetBundleLoaderMgr.h"
#include "ui/BulletinBoardUI.h"
#include "ui/CountdownUI.h"
#include "ui/DialogKeys.h"
#include "ui/Msg.h"
#include "ui/RTTManager.h"
#include "ui/RefreshUI.h"
#include "ui/RemindTiShiUI.h"
#include "ui/RuleTishiUI.h"
#include "ui/ShowItemBaseMono.h"
#include "ui/TempUI.h"
#include "ui/TipUI.h"
#include "ui/TishiExitUI.h"
#include "ui/TishiSelectUI.h"
#include "ui/UIAnimators.h"
#include "ui/UIService.h"
#include "ui/UIWarpContent.h"
#include "ui/WenziEffect.h"

namespace {

class DialogsTest : public ClientTest {
 protected:
  void SetUp() override {
    ClientTest::SetUp();
    MakeInterface();
  }
};

TEST_F(DialogsTest, AnAnswerComesOnceAndTheDialogGoes) {
  int sure = 0, cancelled = 0;
  TishiSelectUI::Show("确定要退出吗？", [&] { ++sure; }, [&] { ++cancelled; });
  // The Instance alone is not enough: the button has to be showing before it can be pressed.
  ASSERT_TRUE(RunUntil([] { return TishiSelectUI::Instance && TishiSelectUI::Instance->View->mOKBtn->IsShow(); }));
  RunSeconds(0.7);
  EXPECT_EQ(TextOf("Canvas/UIParent/TishiSelect(Clone)/Root/Msg"), "确定要退出吗？");
  EXPECT_TRUE(Press("Canvas/UIParent/TishiSelect(Clone)/Root/OK"));
  EXPECT_EQ(sure, 1);
  EXPECT_TRUE(TishiSelectUI::Instance) << "the answer comes before the dialog is gone";
  // The closing animation fits into this time; right after the press the dialog was still there.
  RunSeconds(0.7);
  EXPECT_FALSE(TishiSelectUI::Instance);
  EXPECT_EQ(cancelled, 0);
}

TEST_F(DialogsTest, TheBuiltInDialogNeedsNoBundle) {
  bool answered = false;
  TishiSelectUI::RsShowOK("网络连接失败", [&] { answered = true; });
  RunSeconds(0.7);
  // With one button to show it is OK that hides, so the only answer comes through Cancel.
  EXPECT_FALSE(SceneObject::FindPath("Canvas/UIParent/TishiSelect(Clone)/Root/OK")->Active());
  EXPECT_TRUE(Press("Canvas/UIParent/TishiSelect(Clone)/Root/Cancel"));
  EXPECT_TRUE(answered);
}

// An invitation takes the place of a purchase that is being dismissed.
TEST_F(DialogsTest, ANewQuestionReplacesTheOldOne) {
  int bought = 0, joined = 0;
  TishiSelectUI::ShopShowWithDisCountItem(2, "120", 5001, 20, [&](int) { ++bought; });
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(TishiSelectUI::Instance); }));
  RunSeconds(0.7);
  TishiSelectUI::Instance->AnimationClose();
  // Stops in the middle of the closing animation. Refresh has to call the closing off and replace
  // the purchase's answers as well as its text.
  RunSeconds(0.3);
  TishiSelectUI::Refresh("邀请你加入队伍", [&] { ++joined; }, {});
  // Longer than the closing would have taken, so a dialog that was still on its way out would be
  // gone before the press.
  RunSeconds(1);
  EXPECT_TRUE(Press("Canvas/UIParent/TishiSelect(Clone)/Root/OK"));
  EXPECT_EQ(joined, 1);
  EXPECT_EQ(bought, 0);
}

TEST_F(DialogsTest, ANoticeKeepsItsOneButton) {
  int declined = 0;
  TishiSelectUI::ShowOK("网络不稳定");
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(TishiSelectUI::Instance); }));
  RunSeconds(0.7);
  const Ref<SceneObject> cancel = SceneObject::FindPath("Canvas/UIParent/TishiSelect(Clone)/Root/Cancel");
  EXPECT_EQ(cancel->GetRect()->AnchoredPosition().x, 0);
  // Refresh changes text and answers but not the layout: Cancel stays alone in the middle, at x =
  // 0, and has to give the new answer.
  TishiSelectUI::Refresh("邀请你加入队伍", {}, [&] { ++declined; });
  RunSeconds(0.7);
  EXPECT_EQ(cancel->GetRect()->AnchoredPosition().x, 0);
  EXPECT_TRUE(Press("Canvas/UIParent/TishiSelect(Clone)/Root/Cancel"));
  EXPECT_EQ(declined, 1);
}

TEST_F(DialogsTest, AMessageOutlivesTheWindowThatGoes) {
  Msg::Show("匹配中");
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(Msg::Instance); }));
  Msg::Instance->Close();
  // The old window is closed but no frame has run since. The new text must not go into that window
  // and vanish with it.
  Msg::Show("您已离开房间");
  RunFrames(2);
  EXPECT_TRUE(RunUntil([this] { return TextOf("Canvas/UIParent/msg(Clone)") == "您已离开房间"; }));
}

TEST_F(DialogsTest, MessagesPutTheirPiecesTogether) {
  // What follows the first @ fills the slots in order: {0} becomes 9 and {1} becomes 芯片.
  Msg::Show("{0}级开启{1}@9@芯片");
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(Msg::Instance); }));
  EXPECT_EQ(TextOf("Canvas/UIParent/msg(Clone)"), "9级开启芯片");
  // The number beside each piece picks its colour, here 6 for the first and 1 for the second.
  Msg::ShowMsgColor("9级开启", {{"9", 6}, {"级开启", 1}});
  EXPECT_EQ(TextOf("Canvas/UIParent/msg(Clone)"), "<color=#5fffc1>9</color><color=#ff3939>级开启</color>");
  // Braces without a number are plain text and stay; the piece after @ has no slot to go to and is
  // dropped.
  Msg::Show("花括号{和}都不会@出错");
  EXPECT_EQ(TextOf("Canvas/UIParent/msg(Clone)"), "花括号{和}都不会");
}

TEST_F(DialogsTest, AHideThatComesBeforeTheWaitMaskCounts) {
  RefreshUI::Show();
  // The mask is still loading here, so the wish to hide has to be remembered until it arrives.
  // Otherwise it would come up after the work was done and cover the screen.
  RefreshUI::UIHide();
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(RefreshUI::Instance); }));
  EXPECT_FALSE(RefreshUI::Instance->Object().Active());
  RefreshUI::Show();
  EXPECT_TRUE(RefreshUI::Instance->Object().Active());
}

TEST_F(DialogsTest, OneExitDialogAtATime) {
  TishiExitUI::Show("是否确定退出游戏？", {});
  // Asked before the first dialog has loaded, when there is no Instance yet to show that one is on
  // its way.
  TishiExitUI::Show("是否确定退出游戏？", {});
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(TishiExitUI::Instance); }));
  RunSeconds(1);
  EXPECT_EQ(SceneObject::FindPath("Canvas/UIParent")->ChildCount(), 1u);
  TishiExitUI::Instance->AnimatorClose();
  RunSeconds(0.5);
  // Whatever held the second dialog back must be released once the first has closed, or no exit
  // dialog would open again.
  TishiExitUI::Show("是否确定退出游戏？", {});
  EXPECT_TRUE(RunUntil([] { return static_cast<bool>(TishiExitUI::Instance); }));
}

TEST_F(DialogsTest, KeysPressedInHasteLoseNothing) {
  int lost = 0, kept = 0;
  // Each round asks the question anew: once for Enter, once for Escape, and with 0 for a press on
  // the button itself.
  for (const int key : {Keys::Enter, Keys::Escape, 0}) {
    TishiSelectUI::Warn("是否确认将当前好友移除？", [&] { ++lost; }, [&] { ++kept; });
    ASSERT_TRUE(RunUntil([] { return static_cast<bool>(TishiSelectUI::Instance); }));
    RunSeconds(0.8);
    // RunSeconds moves the game on; this lets time pass on the real clock too.
    std::this_thread::sleep_for(std::chrono::milliseconds(400));  // he has read it
    if (key) Keys::Press(key);
    RunFrames(1);
    // Called while the key is still down and after one frame, so that the press has been seen.
    if (key) DialogKeys::Answer();
    if (key) Keys::Release(key);
    if (!key) Press("Canvas/UIParent/TishiSelect(Clone)/Root/OK");
    RunSeconds(0.7);
  }
  // Both keys choose the harmless answer of a warning, even Enter, which one might hit from habit.
  EXPECT_EQ(kept, 2);
  EXPECT_EQ(lost, 1) << "by the button that says so";
}

TEST_F(DialogsTest, EnterEndsWhatOneTypesAndEscLeadsBack) {
  // The template names a button for Escape and none for Enter, so Enter must not press anything.
  const auto page =
      Templates::Parse(R"(<window components="DialogKeys" escape="Back"><image name="Panel" style="panel"/>
    <button name="Back" sprite="back" rect="0,0,50,50"/></window>)",
                       "test", BuiltIn::Open());
  const Ref<SceneObject> window = SceneObject::Copy(*page, GameCache::UIParent);
  int closed = 0;
  window->Find("Back")->Get<Button>()->clicked.Add(*window, [&] { ++closed; });
  const auto press = [this](int key) {
    Keys::Press(key);
    RunFrames(1);
    DialogKeys::Answer();
    Keys::Release(key);
    RunFrames(1);
  };
  RunFrames(2);
  press(Keys::Enter);
  EXPECT_EQ(closed, 0) << "it ended a line of chat or a search";
  press(Keys::Escape);
  EXPECT_GE(closed, 1);
}

// Full-screen windows for the stack.
class Screen1 : public UISingleton<Screen1> {
 public:
  // This type makes the window a full-screen one, which hides the others while it is on top.
  Screen1() { UIType = UITypes::界面; }
};
// A second class with the same content, because each class has an Instance of its own and the test
// needs two windows open at once.
class Screen2 : public UISingleton<Screen2> {
 public:
  Screen2() { UIType = UITypes::界面; }
};

TEST_F(DialogsTest, AFullScreenWindowHidesTheOthersUntilItGoes) {
  Screen1::Open("tempui");
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(Screen1::Instance); }));
  // Held apart from Instance, to be able to ask the window whether it is hidden while the other
  // one is on top.
  const Ref<Screen1> first = Screen1::Instance;
  Screen2::Open("tempui");
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(Screen2::Instance); }));
  EXPECT_FALSE(first->Object().Active());
  first->Window()->Show();  // from below to the top
  EXPECT_TRUE(first->Object().Active());
  EXPECT_FALSE(Screen2::Instance->Object().Active());
  first->Close();
  RunFrames(2);
  EXPECT_TRUE(Screen2::Instance->Object().Active());
  const Ref<Screen2> below = Screen2::Instance;
  Screen1::Open("tempui");
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(Screen1::Instance); }));
  // The window closes itself in the callback, at the end of the fade. Two frames later it is still
  // there, and the one below must already show through.
  Screen1::Instance->CloseByFade([] { Screen1::Instance->Close(); });
  RunFrames(2);
  EXPECT_TRUE(Screen1::Instance && below->Object().Active()) << "it doesn't fade to black";
  RunSeconds(1);
  below->Close();
  RunFrames(2);
  EXPECT_TRUE(UILogic::UIWindows.empty());
  // Both screens came from the same bundle; it has to be let go when the last of them closes.
  EXPECT_EQ(AssetBundleLoaderMgr::Instance->OpenBundles(), 1u) << "only the shared atlas stays";
}

TEST_F(DialogsTest, AMissingBundleTellsTheCaller) {
  bool failed = false;
  Screen1::Open("nothing", {}, {.once = true}, [&] { failed = true; });
  EXPECT_TRUE(RunUntil([&] { return failed; }));
  // A failure must not be remembered as an opening still under way, or the second call would wait
  // without an answer.
  failed = false;
  Screen1::Open("nothing", {}, {.once = true}, [&] { failed = true; });
  EXPECT_TRUE(RunUntil([&] { return failed; })) << "the next call tries again";
  TakeLog();
}

class DialogPictures : public DialogsTest {
 protected:
  // Set in the constructor, so that it already holds when SetUp builds the interface.
  DialogPictures() { drawing = true; }
  void ClearWindows() {
    GameRoot()->DestroyChildren();
    // Gives the destroyed windows time to go before the next one opens and is photographed.
    RunFrames(2);
  }
  static Ref<SceneObject> GameRoot() { return SceneObject::FindPath("Canvas/UIParent"); }
};

TEST_F(DialogPictures, All) {
  const auto shoot = [&](const char* name, double wait = 0.8) {
    // Waits until no bundle is loading any more; the seconds after that are for animations. The
    // picture comes before the clearing, since ClearWindows takes down all that hangs under
    // UIParent.
    EXPECT_TRUE(RunUntil([] { return AssetBundleLoaderMgr::Instance->Idle(); })) << name;
    RunSeconds(wait);
    Shoot(name);
    ClearWindows();
  };
  std::string lines;
  for (int i = 1; i < 24; ++i) lines += Format("{}. 用墨水涂满地面，结束时地盘更大的一队获胜。&", i);
  GameCache::Ruleread.Add({.ID = 104, .Desc = lines});
  GameCache::Items.Add({.ID = 2, .Name = "钻石"});
  GameCache::Items.Add({.ID = 5001, .Name = "喷枪折扣券"});
  GameCache::GameUserInfo = Own<Role>::Make();
  RoleItem voucher;
  // The player owns one voucher of the kind that the discount dialog names below, so the dialog
  // has something to offer.
  voucher.itemId = 5001;
  voucher.num = 1;
  GameCache::GameUserInfo->roleItemList.push_back(voucher);
  TishiSelectUI::Show("与服务器失去连接，是否重新连接？", {});
  shoot("dialog");
  TishiSelectUI::ShowOK("网络不稳定，请检查网络后重试");
  shoot("one_button");
  TishiExitUI::Show("是否确定退出游戏？", {});
  shoot("exit");
  TishiSelectUI::ShopShow(2, "120", {}, {}, "购买后立即生效");
  shoot("shop");
  TishiSelectUI::ShopShowWithDisCountItem(2, "120", 5001, 20, {}, {}, "购买后立即生效");
  shoot("voucher");
  RuleTishiUI::Show(104);
  shoot("rule");
  RemindTiShiUI::Show(3725);
  shoot("remind", 1.2);
  TempUI::Show();
  shoot("temp");
  TipUI::Show("您不是房主");
  Msg::ShowMsgErr("金币不足，无法购买！");
  // Both messages are meant to be in this one picture.
  shoot("messages", 0.7);
  CountdownUI::Show([] {});
  shoot("countdown", 0.3);
  WenziEffect::Show("任务完成", 60, 40);
  shoot("big_words", 0.9);
  const std::string folder = Files::Data() + "/notice";
  HostProcess host({"--files", folder});
  std::filesystem::create_directories(folder + "/Notice");
  // Takes the picture that shoot("voucher") made earlier, so that step has to stay before this
  // one. The target folder must exist too, since copying a file doesn't make it.
  std::filesystem::copy_file(testing::TempDir() + "voucher.png", folder + "/Notice/sale.png");
  BulletinBoardUI::pictureUrl = host.Address() + "/res/Version26/Notice/";
  BulletinBoardUI::pictureFolder = folder + "/kept";
  // Each string is a notice. An & parts its pieces, and the number before # gives the kind: 1 for
  // text, 2 for a picture. The doubled backslash puts a backslash and an n into the text, not a
  // line break.
  BulletinBoardUI::Show({"1#亲爱的玩家：\\n今晚八点开启周末大战，连续三天登录可以领取限定喷枪、泡泡手雷和双倍金币卡！",
                         "1#喷枪折扣券只要一颗钻石！&2#sale.png", "1#修复了房间列表偶尔不刷新的问题。"});
  // The picture comes from the host and not from a bundle, so the idle check in shoot wouldn't
  // wait for it.
  EXPECT_TRUE(RunUntil([&] { return Files::Exists(folder + "/kept/sale.png"); }));
  shoot("bulletin");
  const auto row = [](float y) {
    const Ref<SceneObject> node = SceneObject::Make("Digits", GameRoot());
    node->Add<Rect>()->SetSizeDelta({600, 72});
    node->GetRect()->SetAnchoredPosition({0, y});
    node->Add<Layout>()->align = Align::Middle;
    return node;
  };
  // Styles 1 to 7 go downwards in steps of 65, from y = 165 to y = -225. The row at 230 is left
  // for the tinted number.
  for (int style = 1; style <= 7; ++style)
    UIService::GetNumberSpriteName2("1234567890/X", row(230 - 65 * static_cast<float>(style)), style);
  UIService::GetNumberSpriteName(2048, row(230), {1, 0.5f, 0, 1}, {}, {}, true, {});
  shoot("digits");
  RefreshUI::Show();
  shoot("wait", 2.7);
}

// The list shows two columns of 150 in its width of 300, and four rows of 100 in its height of
// 400. Attributes such as mItemIamge tie a field of the component to the child with the given
// name, so both spellings have to match. Three rewards of 110 with gaps of 14 take 358 of the
// column's 400.
constexpr std::string_view Showcase = R"(
<window name="Showcase">
  <image name="Panel" rect="0,0,880,480" style="panel">
    <image rect="-290,20,270,400" style="dark"/>
    <raw name="Avatar" rect="-290,20,300,309" takesTouches="false"/>
    <scroll name="Heads" rect="20,20,300,400" components="UIWarpContent" row="Viewport/Content/Row" cell="150,100" columns="2">
      <image name="Row" style="card">
        <image name="Head" rect="-30,0,80,80"/>
        <text name="Name" rect="40,0,60,30" style="small"/>
      </image>
    </scroll>
    <column name="Rewards" rect="300,20,240,400" spacing="0,14" align="middle">
      <repeat count="3">
        <image name="Reward" rect="0,0,220,110" style="card" components="ShowItemBaseMono,Button"
               mItemIamge="Icon" mItemName="Name" mItemTime="Time" mItemTime_Forever="Forever" mCurNum="Own" mTargetNum="Need">
          <image name="Icon" rect="-66,0,74,74" keepAspect="true"/>
          <text name="Name" rect="38,32,130,26" style="body" size="18" shrink="true" wrap="false"/>
          <text name="Time" rect="38,4,130,26" style="small"/>
          <image name="Forever" rect="38,4,30,30" sprite="check"/>
          <text name="Own" rect="14,-30,50,24" style="body" size="16" align="right"/>
          <text name="Need" rect="68,-30,50,24" style="small" align="left"/>
        </image>
      </repeat>
    </column>
  </image>
</window>)";

TEST_F(DialogPictures, ListsPreviewsAndRewards) {
  LiveForEver::Make();
  std::vector<TemplateFault> faults;
  const auto source = Templates::Parse(Showcase, "showcase", nullptr, &faults);
  // Each fault in the template becomes a failure with its line, which says more than a node that
  // isn't found later.
  for (const TemplateFault& fault : faults) ADD_FAILURE() << fault.line << ": " << fault.text;
  const Ref<SceneObject> panel = SceneObject::Copy(*source, GameRoot())->Find("Panel");
  panel->Parent()->GetRect()->Fill();

  const auto look = [](int number) {
    CharacterLook made;
    // The remainders 2, 5 and 7 share no factor, so 70 numbers pass before a look comes again.
    made.sex = number % 2 + 1;
    made.body = made.sex == 1 ? RTTManager::DefHairColorBoy : RTTManager::DefHairColorGirl;
    made.characterColor = number % 5;
    made.eyeColor = number % 7;
    return made;
  };
  UIService::CreateCharacterModelImg(scope, look(1), "Showcase", [&](RTTUnit* stage) {
    // A failed ASSERT leaves just this callback, which is enough to keep the missing stage from
    // being used.
    ASSERT_TRUE(stage);
    panel->Find("Avatar")->Get<RawImage>()->SetTexture(stage->Texture());
  });
  const Ref<UIWarpContent> heads = panel->GetBelow<UIWarpContent>();
  // Has to be set before Init, so that the first rows are filled too. index starts at 0 and the
  // label at 1.
  heads->SetOnInitializeItem([&](const Ref<SceneObject>& row, int index) {
    row->Find("Name")->Get<Text>()->Set(Format("第{}名", index + 1));
    const Ref<Image> head = row->Find("Head")->Get<Image>();
    // GetOrAdd lets the same row be filled again for another index without a second wrapper.
    RTTManager::ShowHead(head->Object().GetOrAdd<UIWrapper>(), look(index));
  });
  heads->Init(1000);
  heads->setUpdateRectItem(100);

  GameCache::GameUserInfo = Own<Role>::Make();
  // The Icon of an item is the ID of a row here, so these two rows must fit the items below.
  GameCache::ArtResource.Add({.ID = 1, .Url = "gun_2"});
  GameCache::ArtResource.Add({.ID = 2, .Url = "card_gold"});
  GameCache::Items.Add({.ID = 11, .Name = "泡泡喷枪", .Icon = 1, .Type = 1});
  GameCache::Items.Add({.ID = 12, .Name = "双倍金币卡", .Icon = 2, .Type = 2});
  const auto& rewards = panel->Find("Rewards")->Children();
  // The last number is the time: 0 stands for an item kept for good and shows as 永久, while 7
  // further down is drawn as two pictures, the digit and a d.
  rewards[0]->Get<ShowItemBaseMono>()->Refresh(11, 1, 0);
  rewards[1]->Get<ShowItemBaseMono>()->Refresh(12, 5, 0);
  const Ref<SceneObject> digits = rewards[2]->Find("Time");
  // The layout is there before Refresh puts the digits below this node, so they are lined up in
  // the middle.
  digits->Add<Layout>()->align = Align::Middle;
  rewards[2]->Get<ShowItemBaseMono>()->Refresh(11, 1, 7);
  EXPECT_EQ(rewards[0]->Find("Time")->Get<Text>()->text, "永久");
  EXPECT_TRUE(RunUntil([&] { return digits->ChildCount() == 2; })) << "7 and d";
  RunSeconds(0.5);
  Shoot("previews");
}

}  // namespace
