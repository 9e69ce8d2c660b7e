/*
 * Lists the areas as copies of a template row. Pressing one stores its id in GameCache::areaId and
 * closes the window; the entry for the last choice closes it without storing anything.
 */
#include "login/Server2UI.h"

#include "data/GameCache.h"
#include "data/GameData.h"
#include "data/PrefsService.h"
#include "engine/ui/widgets.h"

void Server2UI::Show() { Open("server2", {}, {.once = true}); }

void Server2UI::OnStarted() {
  UIWrapper& root = *Window();
  const Ref<UIWrapper> list = root["Scroll View/Viewport/Content"];
  const Ref<SceneObject> row = list->Object().Find("Row");
  for (const ServerData& area : GameData::areaDict) {
    const Ref<UIWrapper> entry = SceneObject::Copy(*row, list->Object())->GetOrAdd<UIWrapper>();
    // Shown one by one, so the template itself can stay hidden.
    entry->Show();
    (*entry)["Name"]->SetText(area.Name);
    entry->BindClick([this, id = area.ID] {
      GameCache::areaId = id;
      Close();
    });
  }
  // The id may belong to no listed area; the name is then left blank.
  const ServerData* const last = GameData::areaDict.Find(PrefsService::GetAreaIdFromResource(GameCache::areaId));
  root["LastSelect/Name"]->SetText(last ? last->Name : "");
  root["LastSelect"]->BindClick([this] { Close(); });
}
