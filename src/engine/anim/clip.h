// What an animator plays: clips, and the machine that chooses between them. Both are XML.
//
//   <clip seconds="0.8" loops="true">
//     <node name="LeftLeg" turn="0 30,0,0; 0.4 -30,0,0" move="..." scale="..."/>   seconds and value, smooth between
//     <node name="RightLeg" mirrors="LeftLeg" after="0.4"/>
//     <event at="0.2" name="FireEvent" argument=""/>
//   </clip>
//
// Values come on top of the place that the node has by itself. A node is named by its path below the animator, or by
// its name alone wherever it stands there.
//
//   <controller floats="xSpeed zSpeed" ints="" bools="Jump" triggers="Throw">
//     <layer mask="Spine" weight="1">                 without a mask: the whole figure
//       <state name="Walk" by="xSpeed zSpeed">        clips blend by one or two floats
//         <motion clip="Stand" at="0,0"/> <motion clip="WalkAhead" at="0,1"/>
//         <go to="Jump" when="Jump zSpeed>0.1" blend="0.1"/>
//       </state>
//       <state name="Jump" clip="Jump" speed="1"><go to="Walk" at="1"/></state>   at: passes that must be over
//       <go to="Throw" when="Throw"/>                 from every state
//     </layer>
//     <clip name="Stand" .../>                        or a file of that name in the bundle
//     <clip name="Place" like="Throw"><event .../></clip>   the same moves with events of its own
//   </controller>
//
//   <override of="person"><clip name="Stand" with="StandProudly"/> <clip name="Run" .../></override>
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/maths.h"

class Bundle;

// A parameter's or state's name, interned once: static const AnimName speed("Speed");
class AnimName {
 public:
  explicit AnimName(std::string_view name);
  AnimName(const char* name) : AnimName(std::string_view(name)) {}
  const std::string& Text() const;
  bool operator==(const AnimName&) const = default;
  int id;
};

struct AnimClip {
  // Evenly spaced from the first to the last moment; an empty list leaves that part of the node alone.
  struct Track {
    std::string node;
    std::vector<Vec3> moves, scales;
    std::vector<Quat> turns;
  };
  struct Event {
    float at;  // seconds
    std::string name, argument;
  };
  std::string name;
  float seconds = 1;
  bool loops = false;
  std::vector<Track> tracks;
  std::vector<Event> events;

  static std::shared_ptr<AnimClip> Parse(std::string_view xml, const std::string& name);
};

struct AnimController {
  enum class Value : uint8_t { Float, Int, Bool, Trigger };
  struct Parameter {
    AnimName name;
    Value kind;
  };
  struct Condition {
    size_t parameter;
    char test;  // '>' '<' '=' '!', the last for "not equal"
    float value;
  };
  struct Transition {
    size_t to;
    std::vector<Condition> when;
    float after = 0;  // passes of the state
    float blend = 0.12f;
  };
  struct Motion {
    std::string clip;
    Vec2 at{0};
  };
  struct State {
    AnimName name;
    float speed = 1;
    std::vector<Motion> motions;
    std::vector<size_t> by;  // parameters that `at` of the motions stands for
    std::vector<Transition> transitions;
  };
  struct Layer {
    std::string mask;  // the node that it drives, with all below
    float weight = 1;
    std::vector<State> states;  // starts in the first
    std::vector<Transition> fromAny;
  };
  std::string name;
  std::vector<Parameter> parameters;
  std::vector<Layer> layers;
  std::map<std::string, std::shared_ptr<AnimClip>, std::less<>> clips;

  // Null, with a log line, when the text can't be used. Clips come from the text and from `bundle`, which may be null.
  static std::shared_ptr<AnimController> Parse(std::string_view xml, const std::string& name, Bundle* bundle);
};
