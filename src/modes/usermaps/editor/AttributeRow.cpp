/*
 * Shows one attribute in the widget that its table row asks for and reports what the player picks.
 * The widgets are wired once on creation, and each Show fills them for another attribute. Toggles
 * and the list speak in positions, which are translated into stored values; the slider gives the
 * value itself. Both ways end in Store, which stays silent while code is filling the widgets.
 */
#include "modes/usermaps/editor/AttributeRow.h"

#include "data/GameCache.h"
#include "data/MapRows.h"
#include "engine/ui/widgets.h"

static const RegisterComponent<AttributeRow> registered;

namespace {
enum Control : int { Two = 1, Many = 2, Range = 3 };
}

void AttributeRow::OnCreated() {
  for (size_t i = 0; i < Toggles.size(); ++i)
    Toggles[i]->changed.Add(*this, [this, i](bool on) {
      // The toggle that goes off reports a change too. Only the one that goes on counts, so a
      // switch stores one value.
      if (on) Choose(i);
    });
  List->changed.Add(*this, [this](int option) { Choose(static_cast<size_t>(option)); });
  Number->changed.Add(*this, [this](float number) { Store(Truncate(number)); });
  // The buttons only move the slider; storing is left to the slider's own change handler.
  Add->clicked.Add(*this, [this] { Number->Set(Number->value + 1); });
  Muile->clicked.Add(*this, [this] { Number->Set(Number->value - 1); });
}

void AttributeRow::Show(int attribute, int value, Changed onChange) {
  const UgcAttbuite* const row = GameCache::ugcattbuites.Find(attribute);
  Object().SetActive(row != nullptr);
  if (!row) return;
  // Setting a widget below can run its change handler. Without this flag, merely showing a row
  // would report a change to the new owner.
  isShowing = true;
  changed = std::move(onChange);
  const std::vector<std::string_view> labels = Split(row->ValueDesc, ",，"),
                                      stored = Split(row->Value.empty() ? row->ValueDesc : row->Value, ",，");
  values.clear();
  for (const std::string_view one : stored) values.push_back(ToInt(one));
  // With stored values 5, 10 and 20, a value of 10 selects position 1. A value that isn't among
  // them, such as 7, shows position 0 but is not changed by that.
  const auto found = std::ranges::find(values, value);
  const size_t chosen = found == values.end() ? 0 : static_cast<size_t>(found - values.begin());
  Name->Set(row->Name);
  Choice->SetActive(row->Type == Two);
  List->Object().SetActive(row->Type == Many);
  Steps->SetActive(row->Type == Range);
  Value->Object().SetActive(row->Type == Range);
  for (size_t i = 0; i < std::min(labels.size(), Labels.size()); ++i) Labels[i]->Set(labels[i]);
  if (row->Type == Two && chosen < Toggles.size()) Toggles[chosen]->Set(true);
  if (row->Type == Many) {
    List->SetOptions(std::vector<std::string>(labels.begin(), labels.end()));
    List->Set(static_cast<int>(chosen));
  }
  if (row->Type == Range) {
    Number->Set(static_cast<float>(value));
    Value->Set(std::to_string(value));
  }
  isShowing = false;
}

void AttributeRow::Choose(size_t option) {
  // There may be more labels than stored values; a position without a value stores nothing.
  if (option < values.size()) Store(values[option]);
}

void AttributeRow::Store(int value) {
  if (isShowing) return;
  Value->Set(std::to_string(value));
  if (changed) changed(value);
}
