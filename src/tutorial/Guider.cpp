/*
 * Darkens the screen around one place and waits for a touch there or elsewhere. Both forms of Show
 * hand Open a function that fills the window; OnStarted then wires buttons and keys, and InitHole
 * lays out the dark parts, arrow and text around the hole. A click on the node, a touch seen by
 * OnFrame and a click on the dark all lead to Finish, which reports to the caller once. While a
 * node is followed, the layout is redone every frame.
 */
#include "tutorial/Guider.h"

#include "core/LiveForEver.h"
#include "data/TextRows.h"
#include "engine/scene/tween.h"
#include "engine/ui/interface.h"
#include "engine/ui/pointer.h"
#include "engine/ui/widgets.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/hud/FightJoy.h"
#include "tutorial/GuiderTrigger.h"
#include "ui/DialogKeys.h"

static const RegisterComponent<GuiderMono> view;

// A window that can't be loaded keeps nobody waiting.
static std::function<void()> OnFailure(Guider::Done done) {
  return [done = std::move(done)] {
    if (done) done(Guider::End::Closed);
  };
}

void Guider::Show(const GuiderData& row, Ref<SceneObject> node, Done done) {
  // Holds copies, the row included, because the window may be filled after this call has returned.
  // `follows` is taken now: if the node goes meanwhile, OnStarted can tell that from a hint that
  // never had one.
  const auto fill = [row, node, done, follows = static_cast<bool>(node)](Guider& window) {
    window.force = row.IsForce;
    window.text = row.Desc;
    window.script = row.ScriptName;
    window.trigger = row.TriggerRule;
    window.done = done;
    window.node = node;
    window.follows = follows;
    if (follows) return;
    if (const auto place = Split(row.PosDesc, ","); place.size() > 1)
      window.textPlace = Vec2(ToFloat(place[0]), ToFloat(place[1]));
    // Arrow: x, y, turn; circle: x, y, width, height
    const std::vector<std::string_view> first = Split(Split(row.ArrowClickDescs, "_").front(), ",");
    // Too few numbers make it a plain word, whatever IsForce says. The reads of first[0] to
    // first[6] below rely on this.
    if (first.size() < 7) {
      window.force = Word;  // nothing to point at
      return;
    }
    const auto number = [&](size_t at) { return ToFloat(first[at]); };
    window.arrow = Vec3(number(0), number(1), number(2));
    // "100,50,90,200,-100,80,60" gives the centre (200, -100), the half (40, 30) and so a hole
    // from (160, -130) to (240, -70).
    const Vec2 centre(number(3), number(4)), half = Vec2(number(5), number(6)) / 2.0f;
    window.hole = {centre - half, centre + half};
  };
  Open("guider", fill, {}, OnFailure(done));
}

// `force` keeps its default Free, so a touch on the dark ends this hint. `follows` is set even for
// an empty node, which OnStarted then answers with Closed.
void Guider::Show(Ref<SceneObject> node, const std::string& text, Done done) {
  const auto fill = [=](Guider& window) {
    window.text = text;
    window.node = node;
    window.follows = true;
    window.done = done;
  };
  Open("guider", fill, {}, OnFailure(done));
}

void Guider::OnStarted() {
  if (follows && !node) return Finish(End::Closed);  // he went elsewhere while it was loaded
  if (const Ref<FightBaseUI> fight = FightBaseUI::BInstance; fight && fight->FightLeftJoy)
    fight->FightLeftJoy->OnPointerUp();  // he stands still to read
  Object().SetIndex(static_cast<int>(Object().Parent()->ChildCount()) - 1);
  View->GuiderText->Set(text);
  if (const auto rule = Split(trigger, ":"); rule.size() > 1 && rule[0] == "init")
    GuiderTrigger::Init(std::string(rule[1]));
  // Enter does what the hint says.
  if (const Ref<Button> button = node ? node->Get<Button>() : nullptr) {
    Get<DialogKeys>()->enter = button;
    // Enter comes without a pointer touch, which OnFrame would miss. A touch may reach Finish from
    // both, and there only the first counts.
    button->clicked.Add(*this, [this] { Finish(End::Pressed); });
  }
  for (const Ref<UIWrapper>& part : View->mDark) part->BindClick([this] { ClickCollider(); }, false);
  const bool points = force != Word && force != Dark;
  View->Circle->SetActive(points);
  View->Arrow->SetActive(points);
  InitHole();
  // Esc presses the dark beside it.
  Get<DialogKeys>()->escape = View->mDark[hole.Centre().x > 0 ? 0 : 1]->Get<Button>();
}

// The dark parts leave the hole free: what lies there takes its touches itself.
void Guider::InitHole() {
  if (node) {
    Vec3 corners[4];
    node->GetRect()->WorldCorners(corners);
    const Vec3 here = Position();
    hole = {Vec2(corners[0] - here), Vec2(corners[2] - here)};
  }
  const Vec2 half = Object().GetRect()->Size() / 2.0f + 60.0f;
  // Left and right take the full height, above and below only the hole's width, so they don't
  // overlap. In a window of 1280 x 720 `half` is (700, 420), and a hole from x 160 to 240 leaves
  // -700 to 160 on the left and 240 to 700 on the right.
  const Rectangle parts[] = {{-half, {hole.min.x, half.y}},
                             {{hole.max.x, -half.y}, half},
                             {{hole.min.x, hole.max.y}, {hole.max.x, half.y}},
                             {{hole.min.x, -half.y}, {hole.max.x, hole.min.y}}};
  for (size_t i = 0; i < View->mDark.size() && i < std::size(parts); ++i) {
    Rect& part = *View->mDark[i]->Object().GetRect();
    part.SetSizeDelta(force == Word ? Vec2(0) : glm::max(parts[i].Size(), Vec2(0)));
    part.SetAnchoredPosition(parts[i].Centre());
  }
  constexpr float Away = 46, ToText = 104, Edge = 204;
  const Vec2 centre = hole.Centre();
  const bool above = centre.y < 0;  // is where there is room
  Rect& circle = *View->Circle->GetRect();
  circle.SetAnchoredPosition(centre);
  circle.SetSizeDelta(hole.Size() + 16.0f);
  // A hole from (160, -130) to (240, -70) lies low, so the arrow goes to y -70 + 46 = -24 and the
  // text to -24 + 58 = 34.
  const float beside = above ? hole.max.y + Away : hole.min.y - Away;
  View->Arrow->GetRect()->SetAnchoredPosition(arrow ? Vec2(*arrow) : Vec2(centre.x, beside));
  View->Arrow->SetLocalEuler({0, 0, arrow ? arrow->z : above ? 180.0f : 0.0f});
  const float limit = half.x - 60 - Edge, word = beside + (above ? ToText - Away : Away - ToText);
  Vec2 place(std::clamp(centre.x, -limit, limit), word);
  // A hole as high as the screen has them at its side.
  constexpr float Edges = 60 + 40, Low = 70;
  // This overrules the row's arrow as well, while a text place from the row still wins below.
  if (std::abs(word) > half.y - Edges) {
    const float side = centre.x > 0 ? hole.min.x - Away : hole.max.x + Away;
    View->Arrow->GetRect()->SetAnchoredPosition({side, -Low});
    View->Arrow->SetLocalEuler({0, 0, centre.x > 0 ? -90.0f : 90.0f});
    place = {centre.x > 0 ? -limit : limit, 0};
  }
  View->TextBG->GetRect()->SetAnchoredPosition(textPlace.value_or(place));
}

void Guider::OnFrame() {
  if (follows && (!node || !node->Active())) return Finish(End::Closed);  // gone with its window
  if (node) InitHole();
  if (!Pointers::WentDown()) return;
  if (force == Word) return Finish(End::Closed);
  // Both sides are in interface units relative to this window, as the hole is.
  if (hole.Holds(Interface::ToUnits(Pointers::Position()) - Vec2(Position()))) Finish(End::Pressed);
}

void Guider::ClickCollider() {
  // Forced and Dark ignore touches on the dark: there only the hole, or the loss of a followed
  // node, ends the hint.
  if (force == Free) Finish(End::Closed);
}

void Guider::Finish(End end) {
  if (std::exchange(isOver, true)) return;
  // The script runs on LiveForEver, because this window closes right below.
  if (const int number = ToInt(script); end == End::Pressed && number)
    StartRoutine(*LiveForEver::Instance, DoGuiderScript(number));
  // Taken out first, so that after Close only locals are touched.
  const Done call = std::exchange(done, {});
  Close();
  if (call) call(end);
}
