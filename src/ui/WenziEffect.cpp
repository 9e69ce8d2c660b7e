/*
 * Shows a text as a row of letters that pop up in turn, hop, and fade. Show hands the text to the
 * window, OnStarted runs the routine that copies the prefab for each letter, and Pop chains the
 * tweens. The last letter to fade closes the window.
 */
#include "ui/WenziEffect.h"

#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"
#include "ui/AudioManager.h"

static constexpr int sound = 60081;
static constexpr float step = 0.12f;  // seconds from letter to letter, and of each part of the pop

void WenziEffect::Show(const std::string& desc, int fontSize, int posY) {
  // With no letters nothing would ever count up `completed`, and the window would stay open.
  if (desc.empty()) return;
  Open("wenzieffect", [=](WenziEffect& window) {
    window._desc = ToCodepoints(desc);
    window._fontSize = fontSize;
    window._posY = posY;
  });
}

void WenziEffect::OnStarted() {
  AudioManager::PlayAudio(sound);
  Run(ShowLetters());
}

Routine WenziEffect::ShowLetters() {
  const Ref<SceneObject> row = Object().Find("Tiao"), prefab = Object().Find("Prefab");
  prefab->SetActive(false);
  const auto size = static_cast<float>(_fontSize);
  // Every letter gets the average width of the text.
  const float width = Text::Width(FromCodepoints(_desc), size) / static_cast<float>(_desc.size());
  // Centres the row: 5 letters of width 40 start at -80 and end at 80.
  row->SetLocalPosition({width * (1 - static_cast<float>(_desc.size())) / 2, static_cast<float>(_posY), 0});
  for (size_t i = 0; i < _desc.size(); ++i) {
    const Ref<SceneObject> letter = SceneObject::Copy(*prefab, row);
    letter->SetLocalPosition({width * static_cast<float>(i), 0, 0});
    letter->Find("Eff")->SetLocalScale(size + 6);
    const Ref<Text> text = letter->Find("Text")->Get<Text>();
    text->size = size;
    // The text is held as code points, so one element is a whole character, Chinese ones included.
    text->Set(FromCodepoints(_desc.substr(i, 1)));
    letter->SetActive(true);
    Pop(letter);
    co_await Seconds(step);
  }
}

void WenziEffect::Pop(Ref<SceneObject> letter) {
  const Ref<SceneObject> text = letter->Find("Text");
  text->SetLocalEuler({70, 320, 0});
  Tween::RotateLocal(text, Vec3(0), step).Ease(InBack);
  Tween::Scale(letter, 1, step).From(0.0f).Then([this, letter] {
    const float height = letter->LocalPosition().y;
    // Two loops back and forth: up by 10, then down to where it was.
    Tween::MoveLocalY(letter, height + 10, step).Ease(Linear).Loops(2, Loop::BackAndForth).Then([this, letter] {
      Tween::Scale(letter, 0.6f, step).Delay(1);
      Tween::FadeGroup(letter, 0, step).Delay(1).Ease(InBack).Then([this] {
        if (++completed == _desc.size()) Close();
      });
    });
  });
}
