// What the lobby's windows share: the last line of chat, the time until the next gift for being there, and rows of
// buttons that slide away.
#pragma once

#include "engine/scene/component.h"
#include "engine/scene/tween.h"

class Text;
class UIWrapper;

class LobbyBar : public Component {
 public:
  Ref<SceneObject> line;  // a press opens the chat
  Ref<Text> words, giftTime;
  Ref<SceneObject> HideShow;  // slides the rows away, and back; empty: they stay
  std::vector<Ref<SceneObject>> rows;
  FIELDS(line, words, giftTime, HideShow, rows)
  void OnStarted() override;
  // One button pushes the row to the left by that way, the other one, shown instead, brings it back.
  static void BindSlide(const Ref<SceneObject>& row, const Ref<UIWrapper>& away, const Ref<UIWrapper>& back, float way,
                        float seconds);

 private:
  void ChatChangeCallBack();
  void WaitGiftDown();
  void Slide();
  bool TweenIsPlaying() const;
  void PlayTweenerForward();  // the rows leave
  void PlayTweenerPlayBackwards();
  bool isAway = false;
  Tween slide;               // of the last row
  std::vector<Vec2> places;  // of the rows, while they are there
};
