/*
 * Prepares a line of text and lets it float across the screen. The coloured variants wrap their
 * text in tags and end in Show, which fills in the pieces after "@" and hands the finished message
 * to the window; SetMessage fits the width and runs the movement.
 */
#include "ui/Msg.h"

#include "engine/ui/widgets.h"

namespace {

constexpr std::string_view colours[] = {"#ffffff", "#ff3939", "#ffa200", "#a0ff3a", "#ff803b", "#00fffc", "#5fffc1"};

// "{0}掉线了@小墨". Names may have an "@", too.
std::string Fill(std::string_view text) {
  // "{0}掉线了@小墨" becomes "小墨掉线了". Without a brace before the first "@" the text stays whole,
  // including the "@".
  const std::vector<std::string_view> pieces = Split(text, "@");
  if (!Contains(pieces[0], "{")) return std::string(text);
  const std::vector<FormatArg> args(pieces.begin() + 1, pieces.end());
  return pieces.size() > 1 ? FormatList(pieces[0], args) : std::string(text);
}

}  // namespace

std::string Msg::MsgColorChange(std::string_view msg, int colorType) {
  // Types 1 to 6 have their own colour; 0, -1 or 7 fall back to white.
  const bool known = colorType >= 1 && colorType < static_cast<int>(std::size(colours));
  return Format("<color={}>{}</color>", colours[known ? colorType : 0], msg);
}

void Msg::Show(std::string_view msg) {
  Open("msg",
       [text = Fill(msg)](Msg& window) {
         window.message = text;
         window.SetMessage();
       },
       {.fill = false, .once = true});
}

void Msg::ShowMsgErr(std::string_view content) { Show(MsgColorChange(content, 1)); }
void Msg::ShowMsgSucc(std::string_view content) { Show(MsgColorChange(content, 2)); }

void Msg::ShowMsgColor(std::string content, const std::vector<ColorMsg>& obj) {
  // Each turn searches the text as the previous turns left it, tags included, so the order of the
  // list matters.
  for (const auto& [part, type] : obj) content = Replace(std::move(content), part, MsgColorChange(part, type));
  Show(content);
}

// Pops up from below, stands for a second, and goes up and away.
void Msg::SetMessage() {
  // Movements left from an earlier message would pull at the same node.
  for (Tween& tween : std::exchange(twList, {})) tween.Kill();
  constexpr float Edges = 56;
  const Ref<SceneObject> node = Object();
  const Ref<Text> label = node->GetBelow<Text>();
  label->Set(message);
  node->GetRect()->SetWidth(label->Measure().x + Edges);
  node->SetLocalPosition(Vec3(0));
  twList.push_back(Tween::Scale(node, 1, 0.3f).From(0.0f).Ease(Linear));
  // The steps are chained: 0.5 s up, 1 s of rest, 0.4 s further, 0.3 s to vanish, about 2.2 s in
  // all.
  twList.push_back(Tween::MoveLocalY(node, 0, 0.5f).From(-45).Ease(Linear).Then([this, node] {
    twList.push_back(Tween::MoveLocalY(node, 10, 0.4f).Delay(1).Ease(Linear).Then([this, node] {
      twList.push_back(Tween::Scale(node, 0, 0.3f).Ease(InBack));
      twList.push_back(Tween::MoveLocalY(node, 25, 0.3f).Ease(Linear));
    }));
  }));
}
