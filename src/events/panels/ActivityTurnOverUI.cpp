// Two dozen cards, face down. Pairs that lie open are rewarded.
#include "events/RewardBox.h"
#include "events/TaskPanel.h"

#include "core/GameCache.h"
#include "core/GameDelegateMgr.h"
#include "data/ActivityRows.h"
#include "data/Role.h"
#include "engine/scene/tween.h"
#include "net/ServerAPI.h"
#include "ui/ItemFacts.h"

namespace {

class TurnOverCardMono : public UIMonoBase {
 public:
  Ref<UIWrapper> mMenuBtn;
  Ref<Image> mMenuImage, mMenuSelImage;  // back and face
  FIELDS_AFTER(UIMonoBase, mMenuBtn, mMenuImage, mMenuSelImage)
};
const RegisterComponent<TurnOverCardMono> card;

class ActivityTurnOverUIMono : public ActivitySubUIBaseMono {
 public:
  std::vector<Ref<TurnOverCardMono>> mCards;
  std::vector<std::shared_ptr<Sprite>> mFaces;
  Ref<Text> mItemCount;
  Ref<Image> mFillImage;
  std::vector<Ref<RewardBox>> mRewards;
  FIELDS_AFTER(ActivitySubUIBaseMono, mCards, mFaces, mItemCount, mFillImage, mRewards)
};
const RegisterComponent<ActivityTurnOverUIMono> view;

class ActivityTurnOverUI : public TaskPanel {
 public:
  void OnStarted() override {
    TaskPanel::OnStarted();
    GameDelegateMgr::RegItemChange(*this, [this](const auto&) { ShowItem(); });
    ShowItem();
  }

 protected:
  void Draw() override {
    ActivityTurnOverUIMono& panel = *View.As<ActivityTurnOverUIMono>();
    const CommonActivityData* const record = Tasks().Record();
    const Json state = Json::Parse(record ? record->canDraw : "").value_or(Json());
    const std::string list = state[std::to_string(View->mActivityId)].String();
    const auto cards = Split(list, ";");
    isOpen.resize(panel.mCards.size());
    for (size_t i = 0; i < panel.mCards.size(); ++i) {
      // "picture,open"; what the server hasn't dealt lies face down.
      const auto fields = Split(i < cards.size() ? cards[i] : std::string_view("0,0"), ",");
      const bool open = fields.size() > 1 && ToInt(fields[1]) > 0;
      TurnOverCardMono& node = *panel.mCards[i];
      if (!panel.mFaces.empty())
        node.mMenuSelImage->SetSprite(panel.mFaces[static_cast<size_t>(ToInt(fields[0])) % panel.mFaces.size()]);
      if (isOpen[i] != open) Turn(node, open);
      isOpen[i] = open;
      node.mMenuBtn->BindClick([open, index = static_cast<int>(i)] {
        constexpr int TurnCard = 15;
        if (!open) ServerAPI::ActivityOPIndex(TurnCard, index);
      });
    }
    const std::vector<Goal> goals = Tasks().All();
    for (size_t i = 0; i < panel.mRewards.size(); ++i) {
      panel.mRewards[i]->Object().SetActive(i < goals.size());
      if (i < goals.size()) panel.mRewards[i]->Show(goals[i], [tasks = Tasks(), id = goals[i].id] { tasks.Claim(id); });
    }
    const Goal last = goals.empty() ? Goal() : goals.back();
    panel.mFillImage->SetFill(static_cast<float>(last.now) / static_cast<float>(std::max(1, last.aim)));
  }

 private:
  static void Turn(const TurnOverCardMono& node, bool open) {
    const Ref<SceneObject> object = node.mMenuBtn->Object();
    const auto show = [back = node.mMenuImage, face = node.mMenuSelImage, open] {
      back->Object().SetActive(!open);
      face->Object().SetActive(open);
    };
    Tween::Scale(object, Vec3(0, 1, 1), 0.2f).Ease(InSine).Then([=] {
      show();
      Tween::Scale(object, 1, 0.2f).Ease(OutSine);
    });
  }
  // "603,70053": what a turn of these cards costs.
  void ShowItem() {
    constexpr int Costs = 51;
    const Config* const row = GameCache::Config.Find(Costs);
    int item = 0;
    for (const std::string_view entry : Split(row ? std::string_view(row->context) : std::string_view(), ";"))
      if (const auto fields = Split(entry, ","); fields.size() > 1 && ToInt(fields[0]) == View->mActivityId)
        item = ToInt(fields[1]);
    View.As<ActivityTurnOverUIMono>()->mItemCount->Set(
        ItemFacts::Exists(item) ? Format("剩余{}： {}", ItemFacts::Name(item), ItemFacts::Owned(item)) : std::string());
  }
  std::vector<bool> isOpen;
};
const RegisterComponent<ActivityTurnOverUI> panel;

}  // namespace
