// What the lobby and the square share: the last line of chat, the time until the next gift for being there, and where
// there is an arrow, rows of buttons that it slides away.
#pragma once

#include "engine/scene/component.h"
#include "engine/scene/tween.h"

class Text;

class LobbyBar : public Component {
 public:
  Ref<SceneObject> line;  // a press opens the chat
  Ref<Text> words, giftTime;
  Ref<SceneObject> HideShow;  // the arrow; empty: the rows stay
  std::vector<Ref<SceneObject>> rows;
  FIELDS(line, words, giftTime, HideShow, rows)
  void OnStarted() override;

 private:
  void ChatChangeCallBack();
  void WaitGiftDown();
  void Slide();
  bool TweenIsPlaying() const;
  void PlayTweenerForward();  // the rows leave
  void PlayTweenerPlayBackwards();
  bool isAway = false;
  Tween turn;                // of the arrow
  std::vector<Vec2> places;  // of the rows, while they are there
};
