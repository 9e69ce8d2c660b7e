// What the servers keep and pay for belongings: clothes, gifts, chips, talents, levels and the season's badge.
#include "core/TimeAction.h"
#include "data/CharacterService.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "fight/fighter/Property.h"
#include "net/FightLinkUtil.h"
#include "net/ServerAPI.h"
#include "tests/net/GuestTest.h"
#include "ui/ItemFacts.h"

namespace {

// Plays as a guest, asks the servers to change his belongings, and checks both the answer and the
// record in GameCache. A null reply counts as a refusal. The record may change apart from the
// reply, so the tests wait with RunUntil before they rely on new values. SetUp moves the servers'
// clock before Play is called, and a test that needs another starting level sets its rule before
// Play too.
class KeptBelongings : public GuestTest {
 protected:
  // In the morning: over noon fights may bring twice as much.
  void SetUp() override {
    GuestTest::SetUp();
    constexpr double Day = 24 * 3600, Morning = 8 * 3600;
    const DateTime now = TimeAction::GetCurSysTime();
    const auto today = std::chrono::floor<std::chrono::seconds>(now - std::chrono::floor<std::chrono::days>(now));
    // The shift leads to eight in the morning of the next day. At 14:00 it is 1 - 6/24 = 0.75
    // days, at 06:00 it is 1 + 2/24. It stays above zero at any hour, so the clock never goes
    // back.
    host.Rule("clock", Format("days:{}", 1 + (Morning - static_cast<double>(today.count())) / Day));
  }
  static Role& Me() { return *GameCache::GameUserInfo; }
  // True if the servers accepted it. The index picks one thing out of a gift that offers several;
  // other operations leave it at zero.
  bool Use(int tp, int item, int index = 0) {
    return !Ask([=](OnReply then) { ServerAPI::ItemOp(tp, item, 0, index, std::move(then)); }).IsNull();
  }
  // Two hundred of experience. The first level takes a hundred, each further one fifty more.
  bool Win() {
    // Each win needs a fight of its own, because the result is reported under its number.
    const int fight = BeginFight();
    const std::string figures = Format("{},3,500,1,1,1,1,1,1", Me().roleId);
    return !Ask([&](OnReply then) {
              ServerAPI::FightOp(1, fight, "60", "40", Me().roleId, 0, figures, std::move(then));
            }).IsNull();
  }
  bool Send(const char* command, const Json& request) {
    return !Ask([&](OnReply then) { FightLinkUtil::Send(command, request, std::move(then)); }).IsNull();
  }
};

TEST_F(KeptBelongings, ClothesAndGifts) {
  enum { Wear = 2, Open = 6 };
  constexpr int Gift = 70041, Headphones = 20010, Choice = 70043, Octopus = 20005, Crown = 20012;
  ASSERT_TRUE(Play());
  EXPECT_FALSE(Use(Wear, Headphones)) << "still in its box";
  EXPECT_TRUE(Use(Open, Gift));
  EXPECT_TRUE(Use(Wear, Headphones));
  EXPECT_TRUE(RunUntil([&] { return Me().roleInfo->TireId == Headphones; }));
  // A choice outside the gift is refused and must cost nothing: the certificate is still there
  // afterwards, and the next call can use it.
  EXPECT_FALSE(Use(Open, Choice, 99));
  EXPECT_EQ(Me().roleSocial->GiftCertificates, 1);
  EXPECT_TRUE(Use(Open, Choice, 1));
  // The chosen thing comes and the gift goes, and both have to be seen in the record.
  EXPECT_TRUE(RunUntil([&] { return ItemFacts::Owned(Octopus) == 1 && ItemFacts::Owned(Choice) == 0; }));
  EXPECT_EQ(Me().roleSocial->GiftCertificates, 0);
  EXPECT_FALSE(Use(Open, Choice, 1)) << "one of them, once";
  // He never got this one, so owning is checked by the servers as well.
  EXPECT_FALSE(Use(Wear, Crown));
}

TEST_F(KeptBelongings, WhatHasRunOutIsntWorn) {
  constexpr int Wear = 2, Rainbow = 10005, Splash = 10001;
  ASSERT_TRUE(Play());
  EXPECT_TRUE(Use(Wear, Rainbow));
  ASSERT_TRUE(RunUntil([] { return Me().roleInfo->WeaponId == Rainbow; }));
  // Moves the clock beyond the time of the weapon he wears. The running connection isn't what
  // tells him, so it is cut below, with a short wait before it is made anew.
  host.Rule("clock", "days:6");
  SocketBase::ReconnectTime = 0.2;
  SocketLogic::Instance->CloseReceiveThread();
  EXPECT_TRUE(RunUntil([] { return !GameCache::outTimeItem.empty(); })) << "the next room tells him";
  // The entry names the weapon he is given instead, not the one that ran out.
  EXPECT_EQ(GameCache::outTimeItem[0]["oeid"].Int(), Splash);
  EXPECT_EQ(Me().roleInfo->WeaponId, Splash);
}

TEST_F(KeptBelongings, WhatLevelsBring) {
  constexpr int InkTank = 1;
  ASSERT_TRUE(Play());
  const int points = Me().roleSocial->InnatePoint, level = Me().roleInfo->level;
  EXPECT_FALSE(Send("InnateUpGrade", Json::Of({{"ciid", InkTank}}))) << "opens later";
  // Eight wins bring 1600. Six levels take 100 + 150 + 200 + 250 + 300 + 350 = 1350, which leaves
  // 250, too little for the 400 of the next.
  for (int fight = 1; fight <= 8; ++fight) EXPECT_TRUE(Win());
  constexpr int Gained = 6, Left = 250;
  ASSERT_TRUE(RunUntil([&] { return Me().roleInfo->level == level + Gained && Me().roleInfo->exp == Left; }));
  // What else the last fight brought is told before this answer.
  Ask([](OnReply then) { ServerAPI::SearchGameRoom("", std::move(then)); });
  EXPECT_EQ(Me().roleSocial->InnatePoint, points + 2 * Gained);
  EXPECT_EQ(Me().roleConfig["modelGodly"].String(), "1,8;-1,8") << "nine beaten in a row, in each of them";
  // Taken after the fights are settled, so that only the price of the talent lies between this and
  // the check below.
  const int gold = Me().roleSocial->copper;
  // The same request was refused at the starting level.
  EXPECT_TRUE(Send("InnateUpGrade", Json::Of({{"ciid", InkTank}})));
  EXPECT_TRUE(RunUntil([&] { return CharacterService::GetCharacterInnateByInnateID(InkTank)->Level == 1; }));
  EXPECT_EQ(Me().roleSocial->copper, gold - 200);
  EXPECT_EQ(Me().roleSocial->InnatePoint, points + 2 * Gained - 1);

  // What a level opened and points paid for counts from the next fight on.
  ServerAPI::CreateGameRoom([](const Reply&) {});
  ASSERT_TRUE(
      RunUntil([] { return static_cast<bool>(GameCache::RoomInfo->GetRoomUser(Me().roleId, RoomInfo::InLobby)); }));
  // A copy, because its talents are cleared below and the room's own seat must stay as it is. Both
  // fighters come from the same seat, so the only difference is the talent: one level, 2 percent
  // more ink.
  RoomUserInfo seat = *GameCache::RoomInfo->GetRoomUser(Me().roleId, RoomInfo::InLobby);
  Property better, plain;
  better.Init(seat);
  seat.talents.clear();
  plain.Init(seat);
  EXPECT_NEAR(better.getInkValueMax(), plain.getInkValueMax() * 1.02f, 0.01f);

  // Where all hold the same, it is the weapon of the day.
  constexpr int Settings = 12, OneWeaponForAll = 8;
  ServerAPI::RoomCmdOpr(Settings, Json::Of({{"model", OneWeaponForAll}}), [](const Reply&) {});
  // Compares the kind of weapon and not the item, and goes on waiting while the seat or its weapon
  // isn't known.
  EXPECT_TRUE(RunUntil([] {
    const RoomInfo::Seat own = GameCache::RoomInfo->GetSelfInfo();
    const Item* const weapon = own ? Item::GetItemByID(own->UserEquips.WeaponID) : nullptr;
    return weapon && weapon->Subtype2 == GameCache::dayweapon;
  }));

  // Coins that he found among monsters; telling it twice brings nothing.
  constexpr int Coins = 12;
  const int before = Me().roleSocial->copper;
  for (int twice = 0; twice < 2; ++twice)
    Ask([](OnReply then) { ServerAPI::FightOp(5, 1, std::to_string(Coins), "", 0, 0, "", std::move(then)); });
  // The first report ends this wait. The short run after it gives the second one time to arrive,
  // so that coins paid twice would show as 24.
  EXPECT_TRUE(RunUntil([&] { return Me().roleSocial->copper != before; }));
  RunSeconds(0.3);
  EXPECT_EQ(Me().roleSocial->copper, before + Coins);
}

TEST_F(KeptBelongings, ALevelOpensChipSlotsAtOnce) {
  host.Rule("1:0", "level:9");
  ASSERT_TRUE(Play());
  const auto slots = [] { return CharacterService::GetCharacterRunePage(1)->RunePageRuneInfoList.size(); };
  EXPECT_EQ(slots(), 4);
  EXPECT_TRUE(Win());
  // He doesn't enter again: the page he already has must grow after the win.
  EXPECT_TRUE(RunUntil([&] { return slots() == 8; }));
}

TEST_F(KeptBelongings, ChipsAndTheBadge) {
  enum { PutIn = 1 };
  constexpr int Speed = 130111, FirstSlot = 1, SecondSlot = 2, FirstLevel = 1001, SecondLevel = 1002;
  ASSERT_TRUE(Play());
  // The slot's number serves as type and place alike, so asking for the second slot also asks for
  // a type that this chip doesn't have.
  const auto wear = [&](int slot) {
    return Send("WearRune", Json::Of({{"tp", PutIn}, {"rpid", 1}, {"rid", Speed}, {"type", slot}, {"loc", slot}}));
  };
  EXPECT_FALSE(wear(SecondSlot)) << "of another type";
  EXPECT_TRUE(wear(FirstSlot));
  EXPECT_FALSE(wear(FirstSlot)) << "he has one of them";

  const auto claim = [&](int row) {
    return !Ask([=](OnReply then) { ServerAPI::ActivityOPTrinket(5, row, true, std::move(then)); }).IsNull();
  };
  constexpr int ExperienceCard = 120001;
  // Counted first, so that the check holds whatever number he starts with.
  const int cards = ItemFacts::Owned(ExperienceCard);
  EXPECT_FALSE(claim(SecondLevel)) << "not there yet";
  EXPECT_TRUE(claim(FirstLevel));
  EXPECT_TRUE(RunUntil([&] { return ItemFacts::Owned(ExperienceCard) == cards + 1; }));
  EXPECT_FALSE(claim(FirstLevel)) << "once";

  constexpr int UseCard = 1;
  EXPECT_TRUE(Use(UseCard, ExperienceCard));
  EXPECT_TRUE(Win());
  // The card turns the 200 of a win into 300. The first level takes 100 and the second 150, so he
  // stands at level 3 with 50 left.
  EXPECT_TRUE(RunUntil([] { return Me().roleInfo->level == 3 && Me().roleInfo->exp == 50; })) << "half as much again";
}

}  // namespace
