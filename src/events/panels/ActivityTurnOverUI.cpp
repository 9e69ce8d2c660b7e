// Two dozen cards, face down. Pairs that lie open are rewarded.
#include "events/RewardBox.h"
#include "events/TaskPanel.h"

#include "data/ActivityRows.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Role.h"
#include "engine/scene/tween.h"
#include "engine/ui/rect.h"
#include "net/ServerAPI.h"
#include "ui/ItemFacts.h"

namespace {

// One card of the board, whose button is the object that spins while the two images on it trade
// places.
class TurnOverCardMono : public UIMonoBase {
 public:
  Ref<UIWrapper> mMenuBtn;
  Ref<Image> mMenuImage, mMenuSelImage;  // back and face
  FIELDS_AFTER(UIMonoBase, mMenuBtn, mMenuImage, mMenuSelImage)
};
const RegisterComponent<TurnOverCardMono> card;

// What the template supplies. The order of mCards is the order of the server's list, and a card's
// place in it is the index sent when it is turned.
class ActivityTurnOverUIMono : public ActivitySubUIBaseMono {
 public:
  int mItemID = 0;  // what a turn costs, unless the settings say it
  std::vector<Ref<TurnOverCardMono>> mCards;
  std::vector<std::shared_ptr<Sprite>> mFaces;
  Ref<Text> mItemCount;
  Ref<Image> mFillImage;
  Ref<Rect> mRewardParent;       // as long as the bar
  Ref<SceneObject> mRewardItem;  // what each of its chests is a copy of
  FIELDS_AFTER(ActivitySubUIBaseMono, mItemID, mCards, mFaces, mItemCount, mFillImage, mRewardParent, mRewardItem)
};
const RegisterComponent<ActivityTurnOverUIMono> view;

// CreateItems draws cards and chests from the state of the tasks, while RefreshItem follows the
// player's items on its own path. overList and rewards outlive a refresh, so that unchanged cards
// stay still and chests are used again.
class ActivityTurnOverUI : public TaskPanel {
 public:
  void OnStarted() override;

 protected:
  void CreateItems() override;

 private:
  void RefresImageList();
  void RefresRewardList();
  void Turn(const TurnOverCardMono& card, bool isOpen, size_t index);
  void RefreshItem();
  std::vector<bool> overList;  // to which side each card was turned last
  std::vector<Ref<RewardBox>> rewards;
};
const RegisterComponent<ActivityTurnOverUI> panel;

}  // namespace

// The count is filled in once here and again at each item change that is reported.
void ActivityTurnOverUI::OnStarted() {
  TaskPanel::OnStarted();
  GameDelegateMgr::RegItemChange(*this, [this](const auto&) { RefreshItem(); });
  RefreshItem();
}

void ActivityTurnOverUI::CreateItems() {
  RefresImageList();
  RefresRewardList();
}

// "picture,open" for each card; what the server hasn't dealt lies face down.
void ActivityTurnOverUI::RefresImageList() {
  const ActivityTurnOverUIMono& shown = *View.As<ActivityTurnOverUIMono>();
  const CommonActivityData* const record = Tasks().Record();
  // Without a record, or with text that doesn't parse, a default Json stands in, so the lookup by
  // activity id below still has something to read.
  const Json state = Json::Parse(record ? record->canDraw : "").value_or(Json());
  const std::string list = state[std::to_string(View->mActivityId)].String();
  const auto cards = Split(list, ";");
  // Stops at the shorter of the two, so neither surplus entries nor surplus cards are touched.
  for (size_t i = 0; i < std::min(cards.size(), shown.mCards.size()); ++i) {
    const auto fields = Split(cards[i], ",");
    // "3,1" is picture 3 lying open; "3,0" and a bare "3" both count as closed.
    const bool isOpen = fields.size() > 1 && ToInt(fields[1]) > 0;
    const TurnOverCardMono& card = *shown.mCards[i];
    // The remainder keeps the picture within the faces: of 8 faces, number 10 shows face 2.
    // Without the check for an empty list it would divide by zero.
    if (!shown.mFaces.empty())
      card.mMenuSelImage->SetSprite(shown.mFaces[static_cast<size_t>(ToInt(fields[0])) % shown.mFaces.size()]);
    Turn(card, isOpen, i);
    // isOpen is held by value as of this refresh, so a card that was open then asks the server for
    // nothing. The card itself isn't turned here; that happens when a later refresh brings its new
    // state.
    card.mMenuBtn->BindClick([isOpen, index = static_cast<int>(i)] {
      constexpr int TurnCard = 15;
      if (!isOpen) ServerAPI::ActivityOPIndex(TurnCard, index);
    });
  }
}

// Once around, also when the panel opens.
void ActivityTurnOverUI::Turn(const TurnOverCardMono& card, bool isOpen, size_t index) {
  // A card beyond the end of overList hasn't been shown yet and spins whatever its side is. After
  // that only a change of side gets past this line.
  if (index < overList.size() && overList[index] == isOpen) return;
  // The larger of both sizes is taken because a plain resize to index + 1 would forget the cards
  // behind this one.
  overList.resize(std::max(overList.size(), index + 1));
  overList[index] = isOpen;
  // The spin begins at zero whatever angle the card had, and the images are switched in the step
  // that follows it.
  Tween::SpinLocal(card.mMenuBtn->Object(), {0, 360, 0}, 1)
      .From(Vec3(0))
      .Then([back = card.mMenuImage, face = card.mMenuSelImage, isOpen] {
        back->Object().SetActive(!isOpen);
        face->Object().SetActive(isOpen);
      });
}

// They stand evenly along the bar, the last one at its end.
void ActivityTurnOverUI::RefresRewardList() {
  const ActivityTurnOverUIMono& shown = *View.As<ActivityTurnOverUIMono>();
  const std::vector<Goal> goals = Tasks().All();
  const float length = shown.mRewardParent->Size().x;
  // Chests are only ever added. When there are fewer goals than before, the surplus ones are
  // hidden below and wait for the next refresh.
  while (rewards.size() < goals.size())
    rewards.push_back(SceneObject::Copy(*shown.mRewardItem, shown.mRewardParent->Object())->Get<RewardBox>());
  for (size_t i = 0; i < rewards.size(); ++i) {
    SceneObject& node = rewards[i]->Object();
    node.SetActive(i < goals.size());
    if (i >= goals.size()) continue;
    // Zero is the middle of the bar. With a length of 400 and four goals the chests stand at -100,
    // 0, 100 and 200.
    node.SetLocalPosition({length * (static_cast<float>(i + 1) / static_cast<float>(goals.size()) - 0.5f), 0, 0});
    // The claim keeps its own copy of the tasks and the id, because `goals` is gone by the time a
    // chest is pressed.
    rewards[i]->Show(goals[i], [tasks = Tasks(), id = goals[i].id](OnReply then) { tasks.Claim(id, std::move(then)); });
  }
  // The bar measures progress towards the last goal: 6 of 12 fills half of it. The divisor is at
  // least 1, also for the default Goal of an empty list.
  const Goal last = goals.empty() ? Goal() : goals.back();
  shown.mFillImage->SetFill(static_cast<float>(last.now) / static_cast<float>(std::max(1, last.aim)));
}

// "603,70053": what a turn of these cards costs.
void ActivityTurnOverUI::RefreshItem() {
  constexpr int Costs = 51;
  const Config* const row = GameCache::Config.Find(Costs);
  ActivityTurnOverUIMono& shown = *View.As<ActivityTurnOverUIMono>();
  // For activity 603 the entry "603,70053" sets 70053. If several entries match, the last one
  // counts; if none does, mItemID keeps its value.
  for (const std::string_view entry : Split(row ? std::string_view(row->context) : std::string_view(), ";"))
    if (const auto fields = Split(entry, ","); fields.size() > 1 && ToInt(fields[0]) == View->mActivityId)
      shown.mItemID = ToInt(fields[1]);
  const int item = shown.mItemID;
  // An item that doesn't exist clears the text instead of showing a count without a name.
  shown.mItemCount->Set(ItemFacts::Exists(item) ? Format("剩余{}： {}", ItemFacts::Name(item), ItemFacts::Owned(item))
                                                : std::string());
}
