// A bench or a chair on the square, with its places.
#pragma once

#include <set>

#include "engine/base/names.h"
#include "engine/scene/component.h"

ENUM(CHType, Bench = 0, Chair = 1, Batai = 2)  // the last one a rail at a bar

class ChairAndHandrailController : public Component {
 public:
  static inline std::map<int, Ref<ChairAndHandrailController>> ChairAndHandrails;  // by their number
  int ID = 0;
  CHType SelfType = CHType::Bench;
  std::vector<Ref<SceneObject>> SitPoints;

  // The first free place, which is taken then; -1: none is left.
  int Take();
  void Leave(int place) { SitIndexList.erase(place); }

  void OnCreated() override;
  void OnDestroyed() override { ChairAndHandrails.erase(ID); }
  FIELDS(ID, SelfType, SitPoints)

 private:
  std::set<int> SitIndexList;
};
