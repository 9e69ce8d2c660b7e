/*
 * Fills a team mate's row and keeps it current. Show stores the seat and sets what stays the same;
 * UpdateBlood rereads state and health from that seat, at once and then on every fifteenth frame.
 */
#include "modes/royale/ui/DTSPlayInfoItem.h"

#include "engine/base/clock.h"
#include "engine/ui/widgets.h"
#include "fight/fighter/PlayerInfo.h"
#include "ui/RTTManager.h"

static const RegisterComponent<DTSPlayInfoItem> registered;

void DTSPlayInfoItem::Show(const RoomInfo::Seat& seat, int number) {
  userInfo = seat;
  Object().SetActive(true);
  if (Name) Name->Set(Plain(seat->name));
  if (Num) Num->Set(std::to_string(number));
  if (Colour) Colour->SetColour(seat->selfColor.Alpha(1));
  if (Head) RTTManager::ShowHead(Head, CharacterLook::Of(*seat));
  UpdateBlood();
}

void DTSPlayInfoItem::UpdateBlood() {
  // Indexed by the number of the state, so the order has to match DieState: fighting, down, dead.
  static constexpr const char* Words[] = {"竞技中. . .", "倒地中. . .", "已阵亡. . ."};
  const DieState state = userInfo->HpDieState;
  if (State) State->Set(Words[static_cast<size_t>(state)]);
  if (Down) Down->SetActive(state == DieState::倒地);
  if (Dead) Dead->SetActive(state == DieState::死亡);
  // Whoever is down or dead gets an empty bar, whatever health he has left.
  if (Blood && userInfo->PlayerInfo)
    Blood->SetFill(state == DieState::未死亡 ? userInfo->PlayerInfo->Hp->GetProportion() : 0);
}

void DTSPlayInfoItem::OnFrame() {
  constexpr int Pause = 15;  // frames
  if (userInfo && Time::Frame() % Pause == 0) UpdateBlood();
}

void DTSPlayInfoItem::ShowAll(const std::vector<Ref<DTSPlayInfoItem>>& rows, const RoomInfo::Seats& seats) {
  for (size_t i = 0; i < rows.size(); ++i)
    if (i < seats.size())
      rows[i]->Show(seats[i], static_cast<int>(i) + 1);
    else
      rows[i]->Object().SetActive(false);
}
