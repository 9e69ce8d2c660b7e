// What is heard of a fighter who moves: running, wading through ink, swimming. Others can tell where he is.
#pragma once

#include "engine/scene/component.h"

class AudioSource;
class PlayerControllerManager;

class AudioController : public Component {
 public:
  void Init(PlayerControllerManager& fighter);
  void UpdateModel();  // each frame of a running fight
  void Silence();
  FIELDS()

 private:
  int Fitting() const;  // number of a sound; 0: silence
  Ref<PlayerControllerManager> pcm;
  Ref<AudioSource> source;
  int playing = 0;
};
