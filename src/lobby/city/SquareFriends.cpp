/*
 * Keeps the player's figure on friends' screens up to date and plays what they send on their
 * figures here. Tell runs on a timer and decides whether there is something worth sending, while
 * Greet, Dance and Call send at once. Hear sorts what arrives by its kind and passes it to the
 * figure of the sender. The two directions share heardAt, which tells Tell whether anybody is
 * listening.
 */
#include "lobby/city/SquareFriends.h"

#include "data/Item.h"
#include "data/Role.h"
#include "engine/base/clock.h"
#include "engine/ui/widgets.h"
#include "fight/fighter/FightEnums.h"
#include "fight/link/JsonMessage.h"
#include "lobby/Invitations.h"
#include "lobby/ZhuchengController.h"
#include "lobby/city/MainScene.h"
#include "lobby/city/OtherPlayerController.h"
#include "lobby/city/ZhuchengPlayerManager.h"
#include "net/FightLinkUtil.h"
#include "net/SocketLogic.h"
#include "ui/AudioManager.h"
#include "ui/TipUI.h"

namespace {

constexpr std::string_view Stick = "JoystickInfoMessage", Gesture = "JsonMessage", Calling = "SomeOneCallYou",
                           Coming = "ACKMessage";
enum GestureNumber { Greeting = 1, Sitting = 2, Dancing = 3 };  // with the role that is greeted, the chair, the gesture

// Without an instance there are no figures to move, so only a call gets through, as an invitation.
const SocketLogic::OnPush messages(70, [](const Json& push) {
  if (SquareFriends::Instance) return SquareFriends::Instance->Hear(push);
  if (push["tp"].String() == Calling) Invitations::Come(push);
});

// The number travels as text in the message form of the fights, and Hear turns it back with ToInt.
void Send(GestureNumber number, int what) {
  FightLinkUtil::SendFightMessage(Gesture,
                                  Write(JsonMessage{static_cast<MessageNumber>(number), std::to_string(what)}));
}

Vec3 Read(const Json& place) { return {place[0].Float(), place[1].Float(), place[2].Float()}; }

}  // namespace

void SquareFriends::OnStarted() {
  constexpr double Often = 0.2;
  Every(*this, 0, Often, [this] { Tell(); });
}

// Without a friend here, and while nothing changes, a word now and then says that he is there.
void SquareFriends::Tell() {
  constexpr double Seldom = 2, Company = 6;
  const Ref<ZhuchengPlayerManager> self = ZhuchengPlayerManager::Instance;
  if (!self) return;
  const double now = Time::Real();
  const Vec3 place = self->Position(), ahead = self->Object().ForwardAxis();
  const bool isNew = place != toldPlace || ahead != toldAhead || self->Walks() != toldWalk;
  // With a friend heard in the last six seconds, changes go out at each tick, up to five a second.
  // Otherwise there is one message about every two seconds.
  if (now - toldAt < Seldom && (!isNew || now - heardAt > Company)) return;
  toldAt = now, toldPlace = place, toldAhead = ahead, toldWalk = self->Walks();
  // The chair's number replaces the place, so that the figure over there takes a seat instead of
  // standing at that spot.
  if (self->IsSeated()) return Send(Sitting, self->sitID());
  FightLinkUtil::SendFightMessage(
      Stick, Json::Of({{"joy", static_cast<int>(toldWalk ? JoystickState::移动 : JoystickState::无操作)},
                       {"v", Json::List({ahead.x, ahead.z})},
                       {"place", Json::List({place.x, place.y, place.z})}}));
}

void SquareFriends::Greet(const OtherPlayerController& whom) {
  const Ref<ZhuchengPlayerManager> self = ZhuchengPlayerManager::Instance;
  self->Stand();
  self->Greet(whom.Position());
  // The new place and direction, if they are sent now, go out ahead of the gesture.
  Tell();
  Send(Greeting, whom.GameUserID);
}

void SquareFriends::Dance(const Item& gesture) {
  ZhuchengPlayerManager::Instance->Dance(gesture);
  Tell();
  Send(Dancing, gesture.ID);
}

void SquareFriends::Call(int role, OnReply done) {
  const Vec3 place = ZhuchengPlayerManager::Instance->Position();
  FightLinkUtil::Send(Calling, Json::Of({{"id", role}, {"remotePoint", Json::List({place.x, place.y, place.z})}}),
                      std::move(done));
}

void SquareFriends::Hear(const Json& message) {
  const std::string kind = message["tp"].String();
  if (kind != Stick && kind != Gesture && kind != Calling && kind != Coming) return;
  const int role = message["id"].Int();
  const Ref<OtherPlayerController> who = ZhuchengController::Instance->FriendOf(role);
  if (!who) return;
  const std::string name = Plain(who->Object().Name());
  // This is the answer to a call. It returns before heardAt is set, so it doesn't count as being
  // on the square; the figure walks over by its own routine.
  if (kind == Coming) return who->Visit(ZhuchengPlayerManager::Instance->Position());
  heardAt = Time::Real();
  // This has to come before the branches below, because the figure's methods mark him as here.
  if (!who->IsHere()) {
    // With the last telling set back to 0, the two seconds count as over, and the next Tell speaks
    // even if the player hasn't moved.
    toldAt = 0;  // he hasn't seen the player yet
    TipUI::Show(name + "也在广场上");
  }
  if (kind == Calling) {
    who->Wave();
    MainScene::Instance->Ring(who->NamePoint);
    AudioManager::PlayAudio(AudioName::加入玩家);
    return TipUI::Show(name + "在叫你，点名字回应");
  }
  if (kind == Stick) {
    const Json& v = message["v"];
    // Only x and z of the direction are sent, so the height is filled in as 0.
    return who->StepTo(Read(message["place"]), {v[0].Float(), 0, v[1].Float()},
                       message["joy"].Int() == static_cast<int>(JoystickState::移动));
  }
  const int what = ToInt(message["contentString"].String());
  switch (message["messageNumber"].Int()) {
    case Sitting:
      return who->OtherPlayerSit(what);
    case Dancing:
      // A gesture that isn't in the item table is passed over.
      if (const Item* const gesture = Item::GetItemByID(what)) who->Show(*gesture);
      return;
    case Greeting:
      who->Wave();
      // Everybody who hears it sees the wave, but only the one who is meant gets the words.
      if (what == Role::OwnId()) TipUI::Show(name + "向你打招呼");
  }
}
