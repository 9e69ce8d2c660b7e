// The screen of a custom room, as the server's news change it.
#include "core/LiveForEver.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/assets/bundle.h"
#include "engine/assets/files.h"
#include "lobby/MapListUI.h"
#include "lobby/ModelSelect.h"
#include "lobby/RoomInfoUI.h"
#include "tests/Fixture.h"

namespace {

// Plays the server for the screen of a custom room. Tell builds the news of a whole room, Push
// hands over that or a smaller piece, and the tests then read the widgets, count the figures on
// the platform or take pictures. RoomInfo in GameCache is shared by the data and the screen, so it
// outlives a closed window and a later Tell works on what is left there. Figures and clocks are
// read only after some frames have run. The last group checks the conversion of colours, which
// needs no room.
constexpr int Own = 7;

class RoomScreenTest : public ClientTest {
 protected:
  void SetUp() override {
    ClientTest::SetUp();
    LiveForEver::Make();
    LoadTables();
    GameCache::ControllerAssetBundle = Bundle::Open(Files::Shipped() + "/Controllers/OverrideController.rs");
    // Own is the player's id in this namespace and hides the template of the same name, hence the
    // leading colons.
    GameCache::GameUserInfo = ::Own<Role>::Make();
    GameCache::GameUserInfo->roleInfo = ::Own<RoleInfo>::Make();
    GameCache::GameUserInfo->roleInfo->level = 3;
    GameCache::GameUserInfo->roleId = Own;
  }
  // Seats 1 to `count`; the owner's is the first.
  static void Tell(int style, int count, bool ready, int owner = Own) {
    // There are eight names, so count must not be more than 8.
    const char* const names[] = {"小墨", "章鱼哥",   "泡泡糖", "海边的阿明",
                                 "Kiki", "墨镜先生", "汽水",   "一个名字特别长的人"};
    Json users = Json::List({});
    // Seat 1 gets the player's id 7, seat 3 gets 9. Seats 1, 4 and 7 are ready even when ready is
    // false, because their remainder by 3 is 1; so the player starts out ready in every room told
    // here.
    for (int seat = 1; seat <= count; ++seat)
      users.Add(Json::Of({{"gid", Own + seat - 1},
                          {"loc", seat},
                          {"ready", ready || seat % 3 == 1 ? 1 : 0},
                          {"info", Format("{};{};{};{};3;0", names[seat - 1], 1 + seat % 2, seat % 4, seat % 3)},
                          {"equipIds", Format("101,{}", 10001 + seat % 4)}}));
    Push(Json::Of({{"grid", 12},
                   {"roomNum", 1204},
                   {"roomType", 1},
                   {"roomName", "小墨的房间"},
                   {"isPw", ""},
                   {"state", 0},
                   {"model", style},
                   {"map", 201},
                   {"ownerId", owner},
                   {"colors", "0,1,3"},
                   {"users", users}}));
  }
  static void Push(const Json& news) {
    // The data comes first, then the call, so that listeners find the room already changed.
    GameCache::RoomInfo->UpdateInfo(news);
    GameDelegateMgr::CallRoomChange(news);
  }
  bool Open() {
    RoomInfoUI::Show();
    // The Instance can be there before the screen is filled, so isInited is waited for as well.
    return RunUntil([] { return RoomInfoUI::Instance && RoomInfoUI::Instance->isInited; });
  }
  static const RoomInfoUIMono& View() { return *RoomInfoUI::Instance->View; }
  static int Figures() {
    int count = 0;
    SceneObject::FindActive("RoomInfoPlatform")->Walk([&](SceneObject& node) {
      // The condition adds 1 or 0. A figure that is switched off doesn't count.
      count += node.Active() && (node.Name() == "Boy(Clone)" || node.Name() == "Girl(Clone)");
      return true;
    });
    return count;
  }
};

TEST_F(RoomScreenTest, MembersComeGoAndGetReady) {
  // The owner is 8, who sits in seat 2, so his sign is looked for at index 1 of the name list.
  Tell(1, 3, false, Own + 1);
  ASSERT_TRUE(Open());
  EXPECT_EQ(Figures(), 3);
  EXPECT_TRUE(View().CancleBtn->IsShow()) << "he is ready, and no owner";
  EXPECT_TRUE(View().NameInfoList[1]->InfoOwner->IsShow());
  Push(Json::Of({{"tp", 8}, {"gid", Own}, {"ready", 0}}));
  EXPECT_TRUE(View().ReadyBtn->IsShow());
  // Player 9 moves from seat 3 to seat 6. Seats count from 1 and the list from 0, so entry 2
  // empties and entry 5 takes over his name.
  Push(Json::Of({{"tp", 13}, {"gid", Own + 2}, {"loc", 6}}));
  EXPECT_FALSE(View().NameInfoList[2]->Object().Active());
  EXPECT_EQ(View().NameInfoList[5]->InfoName->text, "泡泡糖");
  Push(Json::Of({{"tp", 5}, {"gid", Own + 2}}));
  RunFrames();
  EXPECT_EQ(Figures(), 2);

  RoomInfoUI::Instance->Object().SetActive(false);  // below another window
  // This time it is the player himself who leaves. The news has to close the screen even while it
  // is switched off, and the room's number goes back to 0.
  Push(Json::Of({{"tp", 5}, {"gid", Own}}));
  EXPECT_FALSE(RoomInfoUI::IsOpen()) << "thrown out";
  EXPECT_EQ(GameCache::RoomInfo->grid, 0);
  // A new room after that must open as usual and show exactly its own two figures, none from
  // before.
  Tell(1, 2, true);
  RoomInfoUI::Show();
  EXPECT_TRUE(RoomInfoUI::IsOpen());
  RunFrames();
  EXPECT_EQ(Figures(), 2);
  TakeLog();
}

TEST_F(RoomScreenTest, AFullRoomHurries) {
  Tell(1, 8, false, Own + 1);
  ASSERT_TRUE(Open());
  RunSeconds(2.5);
  EXPECT_FALSE(View().Time->IsShow()) << "the player is ready, others are not";
  // Once he takes back his being ready, the clock concerns him. It counts down from 20, so after
  // 2.5 seconds two whole seconds are gone and it reads 18.
  Push(Json::Of({{"tp", 8}, {"gid", Own}, {"ready", 0}}));
  RunSeconds(2.5);
  EXPECT_EQ(View()._originText->text(), "18");
  EXPECT_THAT(View().TimeText->text, testing::HasSubstr("准备按钮"));
  // With all eight ready it is the owner who is waited for. The clock starts again from 20 instead
  // of going on from 18, which gives 19 after 1.5 seconds.
  Tell(1, 8, true, Own + 1);
  RunSeconds(1.5);
  EXPECT_EQ(View()._originText->text(), "19");
  EXPECT_THAT(View().TimeText->text, testing::HasSubstr("房主将会被请出房间"));
  // With one gone the room is no longer full, and the clock has to vanish.
  Push(Json::Of({{"tp", 5}, {"gid", Own + 5}}));
  RunSeconds(1.5);
  EXPECT_FALSE(View().Time->IsShow());
  TakeLog();
}

TEST(RoomColours, HueSaturationAndValue) {
  // Hue is in degrees. Grey has none, as its three parts are equal, and must give 0 instead of a
  // division by zero.
  const std::pair<Colour, float> hues[] = {
      {{0, 0, 1, 1}, 240}, {{0, 1, 0, 1}, 120}, {{1, 0, 0, 1}, 0}, {{1, 0, 1, 1}, 300}, {{0.5f, 0.5f, 0.5f, 1}, 0}};
  for (const auto& [colour, hue] : hues) EXPECT_FLOAT_EQ(RoomInfoUI::RGBConvertToHSV(colour).x, hue);
  // In each of the three another part is the largest: blue, red, then green. Their hues are about
  // 214, 15 and 150, so the way back is tried in different sectors of the circle.
  for (const Colour& colour : {Colour{0.2f, 0.5f, 0.9f, 1}, Colour{0.9f, 0.3f, 0.1f, 1}, Colour{0.4f, 0.8f, 0.6f, 1}}) {
    const Colour back = RoomInfoUI::HSVConvertToRGB(RoomInfoUI::RGBConvertToHSV(colour));
    EXPECT_NEAR(back.r, colour.r, 1e-5);
    EXPECT_NEAR(back.g, colour.g, 1e-5);
    EXPECT_NEAR(back.b, colour.b, 1e-5);
  }
}

class RoomPictures : public RoomScreenTest {
 protected:
  // Set in the constructor, because that runs before SetUp and the fixture can then see it from
  // the start.
  RoomPictures() { drawing = true; }
};

TEST_F(RoomPictures, All) {
  Tell(1, 8, true);
  ASSERT_TRUE(Open());
  RunSeconds(1.3);
  Shoot("room_full");
  View().ModeBtn->Click();
  RunSeconds(0.5);
  Shoot("room_modes");
  ASSERT_TRUE(ModelSelect::Instance);
  ModelSelect::Instance->Close();
  View().MapBtn->Click();
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(MapListUI::Instance); }));
  RunSeconds(0.7);
  Shoot("room_maps");
  MapListUI::Instance->Close();
  View().InputRoomNameBtn->Click();
  RunSeconds(0.5);
  Shoot("room_name");
  View().Toggle_Password->Set(true);
  RunSeconds(0.5);
  Shoot("room_password");
  View().ChangeRoomPassword_Close->Click();
  Tell(1, 8, true, Own + 1);
  RunSeconds(1.3);
  Shoot("room_member");
  // The same room is told twice with no frame in between, first with some not ready, then with all
  // ready. Half a second later the clock must still read 20.
  for (const bool ready : {false, true}) Tell(1017, 8, ready, Own + 1);
  RunSeconds(0.5);
  Shoot("room_builders");
  EXPECT_EQ(View()._originText->text(), "20") << "hurries from the start";
  // One page object serves for both: push_back stores a copy, so the second round changes only
  // what is added next.
  CharacterRunePage page;
  page.Lock = 1;
  for (const char* const name : {"进攻", "防守"}) {
    ++page.Page;
    page.PageName = name;
    GameCache::GameUserInfo->CharacterRunePageList.push_back(page);
  }
  // Emptied by hand, so that none of the eight members told before stays in a room of two.
  GameCache::RoomInfo->RoomUserList.clear();
  Tell(1, 2, true);
  RoomInfoUI::Show({}, RoomInfoUIType::Custom);
  RunSeconds(0.5);
  Shoot("room_custom");
  View().RuneBtn->Click();
  RunSeconds(0.5);
  Shoot("room_chips");
  View().RuneCloseBtn->Click();
  GameCache::RoomInfo->RoomUserList.clear();
  Tell(3, 6, false);
  RunSeconds(1);
  Shoot("room_brawl");
  TakeLog();
}

}  // namespace
