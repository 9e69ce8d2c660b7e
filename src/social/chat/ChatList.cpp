/*
 * Turns chat lines into rows of a scroll list, the newest at the bottom. Lines come from the
 * role's stored chat, from chat events and from Tell; they are put into `said`, and UpdateListItem
 * then decides whether a line gets a row. Until Show or Begin has run, what the events bring is
 * dropped. Rows can be thrown away and made again from `said` at any time, which is how a changed
 * block list takes effect.
 */
#include "social/chat/ChatList.h"

#include "core/ChatCache.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Role.h"
#include "engine/ui/widgets.h"
#include "social/InviteTool.h"
#include "social/PlayerMenu.h"
#include "social/voice/VoiceQueue.h"
#include "ui/ChatText.h"
#include "ui/UIAnimators.h"

static const RegisterComponent<ZJChatItemMono> row;
static const RegisterComponent<ChatList> list;

namespace {

struct Channel {
  ChatType type;
  const char *name, *colour;
};
constexpr Channel Channels[] = {
    {ChatType::世界频道, "世界", "#e0b277"}, {ChatType::房间, "房间", "#5adfb3"},
    {ChatType::队伍, "队伍", "#77a9ef"},     {ChatType::私聊, "私聊", "#f46581"},
    {ChatType::匹配队伍, "队伍", "#5adfb3"}, {ChatType::战队, "战队", "#77a9ef"},
};
constexpr Colour OwnLine = {1, 1, 1, 1};
constexpr const char* TeamNotice = "#FFD700";

// Gives null for a number that is no known channel. UpdateListItem drops such lines, and FillText
// relies on that when it dereferences the result.
const Channel* ChannelOf(int type) {
  const auto found = std::ranges::find(Channels, static_cast<ChatType>(type), &Channel::type);
  return found == std::end(Channels) ? nullptr : found;
}

// A private line tells its direction: one's own reads "你对X说" with the target's name, one received
// reads "X对你说". In other channels the bare name is enough.
std::string Speaker(const ChatInfo& line) {
  if (line.type != static_cast<int>(ChatType::私聊)) return line.sendName;
  return line.sendId == Role::OwnId() ? Format("你对{}说", line.targetName) : line.sendName + "对你说";
}

}  // namespace

std::string_view ChatList::ColourOf(ChatType channel) {
  const Channel* const known = ChannelOf(static_cast<int>(channel));
  return known ? known->colour : "#ffffff";
}

void ChatList::OnCreated() {
  ChatCache::ChatAdded.Add(*this, [this](const ChatInfo& line) {
    // The line is kept even if its channel is not wanted or its speaker is blocked, since Rebuild
    // judges all of `said` afresh.
    if (isShown) UpdateListItem(said.emplace_back(line));
  });
  GameDelegateMgr::RegTeamChatChange(*this, [this](const std::string& notice) {
    if (isShown && hearsNotices)
      UpdateListItem(said.emplace_back(ChatInfo{.content = notice, .type = static_cast<int>(ChatType::匹配队伍)}));
  });
  // Somebody may be blocked from now on.
  GameDelegateMgr::RegFriendChange(*this, [this](const RoleFriend&) { Rebuild(); });
}

void ChatList::Show(std::vector<ChatType> told) {
  channels = std::move(told);
  isPanel = false;
  isShown = true;
  said.clear();
  if (GameCache::GameUserInfo) std::ranges::copy(GameCache::GameUserInfo->roleChat, std::back_inserter(said));
  Rebuild();
}

void ChatList::Begin(ChatType channel, bool notices) {
  channels = {channel};
  hearsNotices = notices;
  isPanel = true;
  isShown = true;
  // Unlike Show, this starts empty: nothing from the role's stored chat is copied in.
  said.clear();
  Rebuild();
}

void ChatList::Tell(const std::string& notice) {
  // Needs a list with at least one named channel, as Begin leaves it, because front() of an empty
  // vector is undefined.
  UpdateListItem(said.emplace_back(ChatInfo{.content = notice, .type = static_cast<int>(channels.front())}));
}

void ChatList::Rebuild() {
  for (const Ref<Rect>& line : std::exchange(lines, {})) line->Object().DestroyNow();
  // Needed for the case that no line passes the filter: UpdateListItem then returns before it
  // stacks, and mNobody would not be brought up to date.
  Stack();
  for (const ChatInfo& line : said) UpdateListItem(line);
}

void ChatList::UpdateListItem(const ChatInfo& line) {
  constexpr size_t Most = 50;
  const bool wanted =
      channels.empty() || std::ranges::find(channels, static_cast<ChatType>(line.type)) != channels.end();
  if (!wanted || !ChannelOf(line.type) || GameCache::GameUserInfo->IsBlocked(line.sendId)) return;
  const Ref<ScrollView> scroll = Get<ScrollView>();
  // Measured before the new row changes the content's height. A y of 0 is the bottom. At y 0.5
  // with content 900 high in a viewport of 300 the player is reading earlier lines and is left
  // there; at 0.01, or when everything fits, the list follows the new line.
  const bool readsEarlier = scroll->Normalised().y > 0.02f && scroll->content->Size().y > scroll->viewport->Size().y;

  const Ref<SceneObject> made = SceneObject::Copy(*itemObj, itemObj->Parent());
  made->SetName(Format("Line{}", lines.size() + 1));
  made->SetActive(true);
  // Filled before Stack runs, because FillText gives the row its height.
  FillText(*made->Get<ZJChatItemMono>(), line);
  lines.push_back(made->GetRect());
  // The 51st row pushes out the oldest one. Only the row goes; its line stays in `said`.
  if (lines.size() > Most) {
    lines.front()->Object().DestroyNow();
    lines.erase(lines.begin());
  }
  Stack();
  if (!readsEarlier) scroll->SetNormalised({0, 0});
}

void ChatList::FillText(ZJChatItemMono& row, const ChatInfo& line) {
  constexpr float Frame = 12, ButtonHeight = 34;
  const Channel& channel = *ChannelOf(line.type);
  // A line without a sender's id is a notice: it gets no menu, and in the team channel it has a
  // colour of its own.
  const bool isNotice = line.sendId == 0;
  const bool isTeams = isNotice && channel.type == ChatType::匹配队伍;
  std::string text = Format("<color={}>", isTeams ? TeamNotice : channel.colour);
  // The channel is named only where lines can be mixed, so for several channels and also for none,
  // which means all of them.
  if (channels.size() != 1) text += Format("[{}] ", channel.name);
  if (!line.sendName.empty()) text += Plain(Speaker(line)) + (!isPanel ? "：" : line.isVoiceType ? "" : ":");
  if (!line.isVoiceType) text += Plain(line.content);
  row.mText->Say(text + "</color>");

  row.mSound->SetShow(line.isVoiceType);
  row.mSound_Text->Set(Format("<color=cyan>{}\"</color>", line.voiceLength));
  // The click handlers copy `line`, since it refers into `said`, whose elements move when the
  // vector grows.
  row.mSound->BindClick([line, waves = row.mWaves] { VoiceQueue::Play(line, waves); });
  const bool isOwn = line.sendId == Role::OwnId(), calls = line.grid != 0 && !isOwn;
  row.mJoin->SetShow(calls);
  row.mJoin->BindClick([this, line] {
    InviteTool::JoinFromChat(line, [list = Ref(this)] {
      // The answer may come when the list is gone, so it is tested before Left is raised.
      if (list) list->Left();
    });
  });
  // Comes after Say, whose text decides the height. A text 20 high gives a row of 32, and one of
  // 66 when a voice or join button needs its 34 below.
  row.Object().GetRect()->SetHeight(row.mText->Object().GetRect()->Size().y + Frame +
                                    (line.isVoiceType || calls ? ButtonHeight : 0));

  if (isNotice) return;
  if (isOwn) row.Get<Image>()->SetColour(OwnLine);
  row.UIItem().BindClick([line] { ShowChatOperUser(line); });
}

void ChatList::ShowChatOperUser(const ChatInfo& line) {
  RoleFriend speaker;
  speaker.FriendID = line.sendId;
  speaker.baseinfo.name = line.sendName;
  std::vector<PlayerChoice> choices = PlayerActions::For(line.sendId);
  // A call into a room goes to the top of the menu, except on one's own line.
  if (line.grid != 0 && line.sendId != Role::OwnId())
    choices.insert(choices.begin(), {PlayerAction::加入房间, line.grid, nullptr, line.rtp});
  PlayerMenu::Show(speaker, choices);
}

void ChatList::Stack() {
  constexpr float Gap = 4;
  if (!Fifter) Fifter = Get<ScrollView>()->content->Object().GetOrAdd<FifterChildPos>();
  Fifter->RefreshChildPosy(lines, DistriType::垂直, Gap);
  // Before the first Show or Begin an empty list stays silent instead of claiming that nobody
  // spoke.
  mNobody->SetActive(isShown && lines.empty());
}
