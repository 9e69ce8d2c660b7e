// The frame loop, and the places where the other modules take part in it.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

#include "engine/base/clock.h"
#include "engine/base/event.h"

// The order of one frame. Hooks of components and routines have their fixed places between these.
enum class Phase : uint8_t {
  Start,        // once, inside Engine::Start
  FixedEvents,  // queued network events; then components' fixed hooks
  Physics,      // solver step with contact callbacks; then routines that wait for a fixed step
  Input,        // pointers and keys, clicks included; then OnStarted, OnFrame, routines
  Tweens,
  Animation,          // and its clip events
  InverseKinematics,  // then OnLateFrame
  Layout,
  Draw,  // then end-of-frame waits and destruction
  Stop,  // once, after the last scene object has ended
};

// Lets a module take part in every frame. A static object in the module's .cpp. Within a phase, lower orders come
// first.
class InPhase {
 public:
  InPhase(Phase phase, void (*run)(), int order = 0);
};

class Engine {
 public:
  struct Options {
    bool drawing = true;     // false: the whole game runs, as fast as it can, and nothing is drawn
    bool offscreen = false;  // draws without a display
    int width = 1280, height = 720;
    std::string title;
  };

  static void Start(const Options& options);
  static const Options& Settings();
  // One frame of `realSeconds`. False once the client is to end.
  static bool Step(float realSeconds = 1.0f / 30);
  // Frames at 30 a second until Quit, in real time.
  static int Run();
  // So many seconds of the game in each real one, as far as the machine keeps up with frames as fine as ever.
  static void SetPace(double pace);
  static void Quit(int code = 0);
  static bool Quitting();
  // Ends every scene object, kept ones too, then the modules.
  static void Stop();

  // The application went to the background or came back.
  static void SetPaused(bool paused);

  // What the frames since the last call took of the main thread's processor time, as a text.
  static std::string TakeFrameTimes();

  // Called once at the end, before the modules go.
  static Event<>& OnStop();
};
