// What the lobby's windows share: the last line of chat, the time until the next gift for being there, rows of buttons
// that slide away, and how one learns of new ones.
#pragma once

#include "data/FunctionOpenData.h"
#include "engine/scene/component.h"
#include "engine/scene/tween.h"

class Image;
class Text;
class UIWrapper;
enum class ChatType : int32_t;

class LobbyBar : public Component {
 public:
  Ref<SceneObject> line;  // a press opens the chat
  Ref<Text> words, giftTime;
  Ref<Image> TypeImg;         // where there is one, it tells the line's channel, and the line has that one's colour
  Ref<SceneObject> HideShow;  // slides the rows away, and back; empty: they stay
  std::vector<Ref<SceneObject>> rows;
  Ref<SceneObject> news;  // a card
  FIELDS(line, words, giftTime, TypeImg, HideShow, rows, news)
  void OnStarted() override;
  // What the player's level has opened: its icon is shown, and flies to its place.
  Routine Introduce(FunctionType opened);
  // One button pushes the row to the left by that way, the other one, shown instead, brings it back.
  static void BindSlide(const Ref<SceneObject>& row, const Ref<UIWrapper>& away, const Ref<UIWrapper>& back, float way,
                        float seconds);

 private:
  void ChatChangeCallBack();
  void ShowChannel(ChatType type);
  void WaitGiftDown();
  void Slide();
  bool TweenIsPlaying() const;
  void PlayTweenerForward();  // the rows leave
  void PlayTweenerPlayBackwards();
  bool isAway = false;
  Tween slide;               // of the last row
  std::vector<Vec2> places;  // of the rows, while they are there
};
