/*
 * Fills a page with a heading and a list of shares that the caller has already put into words.
 * Show sets the fixed parts, then gives the list a function that fills the row for an index, and
 * Init starts it with the number of lines.
 */
#include "events/newyear/RedPacketShares.h"

#include "engine/ui/widgets.h"
#include "ui/UILogic.h"
#include "ui/UITool.h"

namespace {

class RedPacketShare : public UIMonoBase {
 public:
  Ref<Image> Icon;
  Ref<Text> Name, Num;
  Ref<SceneObject> King;  // who had the best luck
  FIELDS_AFTER(UIMonoBase, Icon, Name, Num, King)
};
const RegisterComponent<RedPacketShare> row;

const RegisterComponent<RedPacketShares> view;

}  // namespace

void RedPacketShares::Show(const std::string& title, const std::string& msg, const std::vector<Line>& lines,
                           const std::string& own, const CharacterLook& owner) {
  Object().SetActive(true);
  mClose->BindClick([this] { Object().SetActive(false); });
  UITool::DrawHead(mIcon, owner);
  mTitle->Set(title);
  mMsg->Set(msg);
  mOwn->Set(own);
  mEmpty->Object().SetActive(lines.empty());
  // The lines are captured as a copy, since rows can be filled after Show has returned and the
  // caller's vector is gone.
  mList->SetOnInitializeItem([lines](const Ref<SceneObject>& node, int index) {
    const Line& line = lines[static_cast<size_t>(index)];
    const RedPacketShare& row = *node->Get<RedPacketShare>();
    row.Name->Set(line.name);
    row.Num->Set(line.num);
    row.King->SetActive(line.best);
    // Set both ways, because a node may have shown a line with a head before.
    row.Icon->Object().SetActive(line.look.has_value());
    if (line.look) UITool::DrawHead(row.Icon, *line.look);
  });
  mList->Init(static_cast<int>(lines.size()));
}
