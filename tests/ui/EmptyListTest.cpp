// Lists whose answer didn't come say so, and come back.
#include "ui/EmptyList.h"

#include "data/GameCache.h"
#include "engine/ui/pointer.h"
#include "engine/ui/widgets.h"
#include "social/rank/RankingList.h"
#include "tests/net/GuestTest.h"
#include "ui/UIWarpContent.h"

namespace {

constexpr std::string_view AskAgain = "没有读到，点这里再试一次";

TEST_F(GuestTest, AListWithoutAnAnswerIsAskedForAgain) {
  constexpr struct {
    const char* what;
    bool byHand;  // else it asks by itself
  } Rows[] = {{"refuse", true}, {"close", false}};
  ASSERT_TRUE(Play());
  for (const auto& [what, byHand] : Rows) {
    SCOPED_TRACE(what);
    host.Rule("16:1", what, 1, "服务器繁忙");
    RankingList::Show(1);
    ASSERT_TRUE(RunUntil([] { return static_cast<bool>(RankingList::Instance); }));
    const Ref<SceneObject> note = RankingList::Instance->View->mEmpty;
    if (byHand) {
      ASSERT_TRUE(RunUntil([&] { return note->Active() && note->Get<Text>()->text == AskAgain; }));
      RunSeconds(0.7);  // the window has come up
      // What was said over it has gone.
      EXPECT_TRUE(RunUntil([&] { return Pointers::NodeAt(Pointers::PixelOf(*note)) == note; }));
      EXPECT_TRUE(Press(note));
    }
    EXPECT_TRUE(RunUntil([] { return RankingList::Instance->View->mOwn->Object().Active(); }, 20));
    EXPECT_FALSE(note->Active());
    RankingList::Instance->Close();
    RunSeconds(0.5);
  }
  TakeLog();
}

}  // namespace
