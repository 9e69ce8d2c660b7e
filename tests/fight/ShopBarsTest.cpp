// The bars that the shop shows of a weapon are true: of two weapons the better one has the longer bar.
#include "data/Item.h"
#include "data/Skill.h"
#include "tests/fight/WeaponFixture.h"

namespace {

TEST_F(WeaponTest, TheShopTellsWhatWeaponsDo) {
  constexpr double Clear = 1.35;  // times as good: less can't be told apart
  Begin();
  struct Measured {
    const Item* weapon;
    double paint, kills;
  };
  std::vector<Measured> all;
  for (const Item* const weapon : Kinds()) {
    Take(*weapon);
    const Harm near = Shoot(3, 1), far = Shoot(6, 1);
    const double kill = std::min(near.kill > 0 ? near.kill : 9, far.kill > 0 ? far.kill : 9);
    all.push_back({weapon, Cover(8).perSecond, 1 / kill});
  }
  for (const Measured& a : all)
    for (const Measured& b : all) {
      if (a.paint > Clear * b.paint)
        EXPECT_GE(a.weapon->CoatingArea, b.weapon->CoatingArea)
            << a.weapon->Name << " paints " << a.paint << " a second, " << b.weapon->Name << " " << b.paint;
      if (a.kills > Clear * b.kills)
        EXPECT_GE(a.weapon->AttackSpeed, b.weapon->AttackSpeed)
            << a.weapon->Name << " beats somebody in " << 1 / a.kills << " s, " << b.weapon->Name << " in "
            << 1 / b.kills;
    }
  TakeLog();
}

}  // namespace
