/*
 * Shows a player's weapon, clothes, title, level and figure. OnStarted takes one of three ways to
 * a Profile: the cache for the own role, the room seat for a robot, the server for anybody else.
 * They meet in UpdateProperty, which fills the view, and for the own role it runs again when role
 * or equipment changes. ShowButtons decides by roleId who can be renamed, befriended or sent away,
 * so roleId must be set before OnStarted.
 */
#include "character/profile/PersonUI.h"

#include "character/profile/ChangeNameUI.h"
#include "character/profile/InnateUI.h"
#include "character/profile/TitleListUI.h"
#include "core/Debuger.h"
#include "data/AttributeKind.h"
#include "data/CmdRoom.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Item.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "data/ShopRows.h"
#include "data/TeamInfo.h"
#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"
#include "figures/TryOn.h"
#include "net/ServerAPI.h"
#include "ui/ItemDetails.h"
#include "ui/ItemFacts.h"
#include "ui/Msg.h"
#include "ui/Screens.h"
#include "ui/ShowItemBaseMono.h"
#include "ui/UIService.h"
#include "ui/UITool.h"

namespace {

const RegisterComponent<PersonPieceMono> piece;
const RegisterComponent<PersonUIMono> view;
const Screens::Is screen("PersonUI", PersonUI::Show);

// A seat in the room is not enough: IsRoomOwner must hold too, because the answer decides whether
// the kick button appears.
bool IsIn(RoomInfo& room, int roleId) { return room.IsRoomOwner() && room.GetRoomUser(roleId, RoomInfo::InLobby); }

}  // namespace

// Lets ItemDetails fill the bars and then writes their numbers anew with sign and unit. An unknown
// item is logged and its picture hidden; an item without an attribute row keeps the bars as
// UpDateProListShow left them.
void PersonPieceMono::Show(int itemId) {
  if (!ItemFacts::Exists(itemId)) Debuger::Log("不存在物品：{}", itemId);
  mItem->mItemIamge->Object().SetActive(ItemFacts::Exists(itemId));
  mItem->Refresh(itemId, 1, 0);
  const ItemDetails details = ItemDetails::Of(itemId);
  details.UpDateProListShow(mGives);
  const Item* const item = Item::GetItemByID(itemId);
  const Attribute* const row = item ? GameCache::Attributes.Find(item->FuncParam) : nullptr;
  if (!row) return;
  const std::vector<const AttributeKind*> kinds = AttributeKind::In(*row);
  // The three lists are matched by index, so the shortest one sets the end.
  for (size_t i = 0; i < std::min({kinds.size(), details.bars.size(), mGives.size()}); ++i) {
    const AttributeKind& kind = *kinds[i];
    // Revive time improves by getting shorter, hence the minus: a value of 5 reads -5 there and +5
    // for other kinds, each with its unit.
    const char sign = kind.kind == PropertyInfoEnum::复活时间 ? '-' : '+';
    mGives[i]->mProNum->Set(Format("{}{}{}", sign, FloatText(details.bars[i].value), kind.unit));
  }
}

void PersonUI::Show(int roleId) {
  if (Instance) Instance->Close();  // it shows what it was opened for
  Open("person", [roleId](PersonUI& window) { window.roleId = roleId ? roleId : Role::OwnId(); }, {.once = true});
}

void PersonUI::OpenAnimator() const {
  constexpr float Time = 0.5f;
  const auto comesFrom = [](const Ref<SceneObject>& part, const Vec3& away) {
    // The resting place is read before the tween displaces the part. With an offset of -400, a
    // part resting at y = 100 starts at -300 and comes back to 100.
    const Vec3 place = part->LocalPosition();
    Tween::MoveLocal(part, place, Time).From(place + away).Ease(OutCirc);
  };
  Tween::Scale(View->Top, 1, Time).From(0.0f).Ease(OutBack);
  comesFrom(View->Top, {600, 0, 0});
  for (const Ref<SceneObject>& part : {View->Bottom, View->OtherBg}) {
    Tween::FadeGroup(part, 1, Time).From(0.0f);
    comesFrom(part, {0, -400, 0});
  }
}

// The part and the whole window shrink while CloseByFade takes care of the callback, in which
// OnStarted passes the actual Close.
void PersonUI::CloseAnimation(std::function<void()> callBack) {
  Tween::Scale(View->OtherBg, 0, 0.5f);
  Tween::Scale(Object(), 0, 0.5f);
  CloseByFade(std::move(callBack));
}

void PersonUI::OnStarted() {
  OpenAnimator();
  for (const Ref<UIWrapper>& way : {View->Back, View->mBg})
    way->BindClick([this] { CloseAnimation([this] { Close(); }); });
  View->ChangeName->BindClick([this] { Rename(); });
  View->mTitleLookBtn->BindClick([] { TitleListUI::Show(); });
  View->mTalentBtn->BindClick([] { InnateUI::Show(); });
  View->GameID->Set(roleId > 0 ? Format("ID:{}", roleId) : "");  // robots have none
  ShowButtons();
  // Only the own profile follows later changes, since its data lies in the cache; another player's
  // is filled once.
  if (roleId == Role::OwnId()) {
    GameDelegateMgr::RegRoleInfoChange(*this, [this] { UpdateProperty(OwnProfile()); });
    GameDelegateMgr::RegEquipChange(*this, [this] { UpdateProperty(OwnProfile()); });
    return UpdateProperty(OwnProfile());
  }
  // Of robots nobody knows more than their seat tells.
  if (const RoomInfo::Seat seat = GameCache::RoomInfo->GetRoomUser(roleId, RoomInfo::InLobby); seat && seat->isRobot) {
    Profile robot{.worn = seat->UserEquips, .title = seat->titleId};
    // The values go in by position, in the same order as in OwnProfile: ID, name, level, sex, two
    // colours, step. A change of that order concerns both places.
    robot.person = {roleId, seat->name, seat->grade, seat->sex, seat->characterColor, seat->eyeColor, seat->step};
    return UpdateProperty(robot);
  }
  ServerAPI::UserOP(Json::Of({{"tp", 4}, {"id", roleId}, {"rid", GameCache::RoomInfo->grid}}),
                    {*this, [this](const Reply& reply) {
                       // Without the server's answer there is no profile to show, so the window
                       // goes away again.
                       if (!reply) return Close();
                       Profile profile{.worn = UserEquipeds::GetUserEquipeds(reply.json["equip"].String()),
                                       .title = ToInt(reply.json["title"].String())};
                       profile.person.SetRoleBaseInfo(reply.json["info"].String());
                       UpdateProperty(profile);
                     }});
}

PersonUI::Profile PersonUI::OwnProfile() {
  const RoleInfo& own = *GameCache::GameUserInfo->roleInfo;
  return {{own.roleId, own.name, own.level, own.sex, own.color, own.eyeColor, own.step},
          CharacterLook::Of(own).worn,
          ToInt(own.title)};
}

void PersonUI::UpdateProperty(const Profile& profile) {
  const auto& [person, worn, title] = profile;
  View->Name->Set(Plain(person.name));
  View->Level->Set(std::to_string(person.level));
  // Step 0 means no rank, so the badge is hidden and no sprite is looked up for it.
  View->Rank->Object().SetActive(person.step != 0);
  if (person.step) View->Rank->SetSprite(UIService::GetUISprite(UIService::GetStepSpriteName(person.step)));
  RefreshTitleUI(title);

  View->WuqiName->Set(ItemFacts::Name(worn.WeaponID));
  View->mWeapon->Refresh(worn.WeaponID, 1, 0);
  const ItemDetails weapon =
      roleId == Role::OwnId() ? ItemDetails::OfOwn(worn.WeaponID) : ItemDetails::Of(worn.WeaponID);
  weapon.UpDateProListShow(View->mProList);
  weapon.ShowSkills(View->mSkillList);
  // In the order of mPieces, which must not hold more than these four.
  const int pieces[] = {worn.TireID, worn.ClothID, worn.ShoesID, worn.PendantID};
  for (size_t i = 0; i < View->mPieces.size(); ++i) View->mPieces[i]->Show(pieces[i]);
  CharacterLook look = CharacterLook::Of(person, {});
  // The look is made from the person first and given the worn items afterwards; both must be done
  // before the figure is shown.
  look.worn = worn;
  View->ModelImg->Show(look);
  View->ModelImg->Greet();
}

void PersonUI::RefreshTitleUI(int title) {
  View->mTitleIcon->Object().SetActive(ItemFacts::Exists(title));
  View->mTitleName->Set(ItemFacts::Exists(title) ? ItemFacts::Name(title) : "");
  // Without an icon the former sprite stays in place; whether it can be seen was settled above by
  // the title's existence.
  if (auto icon = ItemFacts::Icon(title)) View->mTitleIcon->SetSprite(std::move(icon));
}

void PersonUI::ShowButtons() {
  const bool own = roleId == Role::OwnId();
  View->ChangeName->SetShow(own);
  View->mTitleLookBtn->SetShow(own);
  View->mTalentBtn->SetShow(own);
  // Offered for players who are neither himself nor already his friend; the test for an ID above 0
  // leaves out robots.
  View->Friend->SetShow(!own && roleId > 0 && !GameCache::GameUserInfo->FindFriend(roleId));
  View->Friend->BindClick([this] {
    ServerAPI::FriendOPAddFriend(roleId, {*this, [](const Reply& reply) {
                                            if (reply) Msg::ShowMsgSucc("添加成功");
                                          }});
  });
  // Stays hidden unless Kicks shows it. The team is tested before the room, so when both apply the
  // other player is removed from the team.
  View->Tichu->Hide();
  if (own) return;
  // Whoever leads the team, the room or the squad that both are in may send the other one away.
  if (GameCache::TeamInfos->Toid == Role::OwnId() && GameCache::TeamInfos->Find(roleId))
    Kicks([this](OnReply done) { ServerAPI::TeamOPKickPlayer(roleId, std::move(done)); });
  else if (IsIn(*GameCache::RoomInfo, roleId))
    Kicks([this](OnReply done) {
      ServerAPI::RoomCmdOpr(CmdRoom::KickGameRoom, Json::Of({{"koid", roleId}}), std::move(done));
    });
}

// The part both kicks share: the caller supplies the request, and the reply handler added here
// closes the profile on success and leaves it open on failure.
void PersonUI::Kicks(std::function<void(OnReply)> kick) {
  View->Tichu->Show();
  View->Tichu->BindClick([this, kick = std::move(kick)] {
    kick({*this, [this](const Reply& reply) {
            if (reply) Close();
          }});
  });
}

void PersonUI::Rename() {
  constexpr int Card = static_cast<int>(Item_ID::改名卡道具);
  // Without a rename card he is led to buy one instead; the card is only counted here, not spent.
  ItemFacts::Owned(Card) > 0 ? ChangeNameUI::Show() : Screens::Open("TishiBuyUI", Card);
}
