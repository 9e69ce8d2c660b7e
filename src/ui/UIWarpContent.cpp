/*
 * Fills the rows of a recycled list and lets them fly in from below. SetOnInitializeItem installs
 * the fill function that names a row, starts its flight and then calls the window's handler. FlyIn
 * arms the flights, so it has to come before the filling that it should affect.
 */
#include "ui/UIWarpContent.h"

#include "core/Debuger.h"

static const RegisterComponent<UIWarpContent> registered;

void UIWarpContent::SetOnInitializeItem(OnInitializeItem onInitializeItem) {
  fill = [this, call = std::move(onInitializeItem)](int index, Ref<SceneObject> row) {
    // Tutorials find rows by these names.
    row->SetName(Format("{:D2}", index));
    Fly(row, index);
    if (call) call(row, index);
  };
}

void UIWarpContent::Init(int dataCount) {
  if (row && scroll && scroll->content) return SetCount(dataCount);
  const auto name = [](const auto& part) { return part ? part->Name() : std::string("null"); };
  Debuger::LogError("异常:请检测<{}>对象上UIWarpContent对应ScrollRect、Content、GoItemPrefab 是否存在值....{} _{}_{}",
                    Name(), name(scroll), scroll ? name(scroll->content) : "null", name(row));
}

void UIWarpContent::setUpdateRectItem(int scrollPerLineIndex) { ScrollTo(scrollPerLineIndex * columns); }

void UIWarpContent::AddItem(int dataIndex) {
  // An index equal to Count() is allowed here, as it appends; DelItem needs an existing one.
  if (dataIndex >= 0 && dataIndex <= Count()) SetCount(Count() + 1);
}

void UIWarpContent::DelItem(int dataIndex) {
  if (dataIndex >= 0 && dataIndex < Count()) SetCount(Count() - 1);
}

void UIWarpContent::FlyIn(float seconds) {
  for (auto& [row, flight] : flights) flight.tween.Kill();
  flights.clear();
  flightTime = seconds;
}

void UIWarpContent::Fly(const Ref<SceneObject>& row, int index) {
  constexpr float Below = 400, EachLine = 0.05f;
  const auto known = flights.find(row.Get());
  if (known != flights.end()) {
    // Filled again with the same entry, the row keeps its flight instead of starting over.
    if (known->second.index == index) return;
    known->second.tween.Kill();  // scrolled away on its way
    flights.erase(known);
  }
  if (flightTime <= 0) return;
  const Vec2 place = row->GetRect()->AnchoredPosition();
  const float seconds = flightTime + EachLine * static_cast<float>(index / std::max(1, columns));
  Tween tween = Tween::MoveAnchored(row, place, seconds).From({place.x, place.y - Below, 0}).Ease(OutBack);
  tween.Then([list = Ref(this)] {
    // The first arrival ends the flying in for rows filled afterwards. The list may be gone by
    // then.
    if (list) list->flightTime = 0;
  });
  flights[row.Get()] = {index, tween};
}

TYPE_HERE(UIWarpContent)
