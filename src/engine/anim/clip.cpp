/*
 * Turns XML text into evenly sampled clips and into the state machines that choose between them.
 * Written keys are parsed, smoothed onto a grid of 30 samples per second and stored as one track
 * per node. A controller is read in a fixed order, parameters, then clips, then layers, because
 * layers refer to the other two. Readers throw on bad input, and ReadDocument turns that into a
 * log line and a null result. Names of parameters and states go through one table shared by the
 * whole program, so that comparing them is comparing numbers.
 */
#include "engine/anim/clip.h"

#include <pugixml.hpp>

#include "engine/assets/bundle.h"
#include "engine/base/log.h"

namespace {

// The limit bounds the memory of a track: 600 seconds at 30 samples make 18001 samples in each
// list.
constexpr float samplesPerSecond = 30, longestClip = 600;

// An id is an index into `texts`, whose pointers lead to the map's own keys. Those stay in place
// when the map grows, so this holds as long as no name is erased.
struct Names {
  std::unordered_map<std::string, int> ids;
  std::vector<const std::string*> texts;
};
// Built on first use, so static AnimName constants in other files can be made before the statics
// of this one.
Names& AllNames() {
  static Names names;
  return names;
}

struct Key {
  float time;
  Vec3 value;
};

// "0 1,2,3; 0.5 4,5,6"; values with one number stand for all three.
std::vector<Key> ReadKeys(std::string_view text) {
  // Empty pieces are skipped, so a closing semicolon does no harm. Keys keep the written order,
  // and Sample needs their times strictly rising because it divides by the gaps.
  std::vector<Key> keys;
  for (const std::string_view piece : Split(text, ";")) {
    const std::string_view key = Trim(piece);
    if (key.empty()) continue;
    const size_t blank = key.find(' ');
    if (blank == std::string_view::npos) throw std::runtime_error(Format("\"{}\" is no time with a value", key));
    const auto numbers = Split(key.substr(blank + 1), ",");
    if (numbers.size() != 1 && numbers.size() != 3) throw std::runtime_error(Format("\"{}\" is no value", key));
    Vec3 value(ToFloat(numbers[0]));
    if (numbers.size() == 3) value = {ToFloat(numbers[0]), ToFloat(numbers[1]), ToFloat(numbers[2])};
    keys.push_back({ToFloat(key.substr(0, blank)), value});
  }
  return keys;
}

// Smooth between the keys, and never beyond them.
std::vector<Vec3> Sample(std::vector<Key> keys, const AnimClip& clip) {
  if (keys.empty()) return {};
  // One more sample than intervals, so both ends get one: 0.8 seconds make 24 intervals and 25
  // samples. Even 0.01 seconds yields two samples, which keeps count - 1 above zero below.
  const auto count = static_cast<size_t>(std::max(1.0f, std::round(clip.seconds * samplesPerSecond))) + 1;
  // A loop needs keys across its seam. With keys at 0 and 0.4 in 0.8 seconds, the first value is
  // added again at 0.8. With keys at 0.2 and 0.6, one goes in at 1.0 and one at -0.2. Both ends
  // are copied first, as the additions change the list.
  if (clip.loops) {
    const Key first = keys.front(), last = keys.back();
    if (last.time < clip.seconds) keys.push_back({first.time + clip.seconds, first.value});
    if (first.time > 0) keys.insert(keys.begin(), {last.time - clip.seconds, last.value});
  }
  // Slopes that are not set below stay zero, which makes the curve flat at that key. Two keys
  // alone therefore give a plain ease from one to the other.
  std::vector<Vec3> slopes(keys.size());
  const auto rise = [&](size_t i) { return (keys[i + 1].value - keys[i].value) / (keys[i + 1].time - keys[i].time); };
  for (size_t i = 0; i < keys.size(); ++i) {
    const bool isEnd = i == 0 || i + 1 == keys.size();
    if (keys.size() < 3 || (isEnd && !clip.loops)) continue;
    // Where a loop's keys run from 0 to its end, the first and last key are the same moment a pass
    // apart. Both take their slope from the last and the first stretch, so the motion doesn't jerk
    // at the seam.
    const Vec3 before = rise(isEnd ? keys.size() - 2 : i - 1), after = rise(isEnd ? 0 : i);
    // The harmonic mean leans to the gentler side: rises of 2 and 6 give 3. Where the value turns
    // round or rests, the product isn't positive and the slope stays zero, which keeps the curve
    // from overshooting the key.
    for (int axis = 0; axis < 3; ++axis)
      if (before[axis] * after[axis] > 0)
        slopes[i][axis] = 2 * before[axis] * after[axis] / (before[axis] + after[axis]);
  }
  std::vector<Vec3> samples(count);
  // Sample times only grow, so the search goes on from the last key found and never starts over.
  size_t key = 0;
  for (size_t i = 0; i < count; ++i) {
    const float time = clip.seconds * static_cast<float>(i) / static_cast<float>(count - 1);
    while (key + 1 < keys.size() && keys[key + 1].time <= time) ++key;
    const Key& from = keys[key];
    // Holds the first value before the first key and the last value after the last one.
    if (key + 1 == keys.size() || time <= from.time) {
      samples[i] = from.value;
      continue;
    }
    const Key& to = keys[key + 1];
    const float length = to.time - from.time, t = (time - from.time) / length, u = 1 - t;
    // A cubic Hermite curve. Slopes are per second, hence the factor `length`. Halfway, both
    // values weigh 0.5 and the slopes add length * 0.125 * (first - second).
    samples[i] = u * u * (1 + 2 * t) * from.value + t * t * (3 - 2 * t) * to.value +
                 length * t * u * (u * slopes[key] - t * slopes[key + 1]);
  }
  return samples;
}

// Keys were smoothed as degrees before this, so a key pair from 0 to 360 makes a full turn instead
// of none. A quaternion and its negative are the same turn; picking the sign nearer to the
// previous sample keeps blends between neighbours on the short way.
std::vector<Quat> ToTurns(const std::vector<Vec3>& degrees) {
  std::vector<Quat> turns;
  for (const Vec3& angles : degrees) {
    Quat turn = Euler(angles);
    if (!turns.empty() && glm::dot(turn, turns.back()) < 0) turn = -turn;
    turns.push_back(turn);
  }
  return turns;
}

// The same on the other side of the body, `after` seconds later.
AnimClip::Track Mirror(const AnimClip& clip, const AnimClip::Track& source, float after) {
  AnimClip::Track track;
  const auto copy = [&]<class T>(const std::vector<T>& from, std::vector<T>& to, auto mirror) {
    if (from.empty()) return;
    // The last sample of a loop is its first one.
    const size_t round = from.size() - 1;
    // The delay in samples, wrapped to one pass: 0.4 of 0.8 seconds with 25 samples is 12 of 24.
    // Sample 0 then comes from 12, and so does sample 24, which keeps the loop closed. Without a
    // shift the last sample is copied as it is, so a clip that doesn't loop keeps its end.
    const auto shift = static_cast<size_t>(std::lround(after / clip.seconds * static_cast<float>(round))) % round;
    for (size_t i = 0; i < from.size(); ++i)
      to.push_back(mirror(from[shift || i < round ? (i + round - shift) % round : i]));
  };
  copy(source.moves, track.moves, [](Vec3 v) { return Vec3(-v.x, v.y, v.z); });
  copy(source.scales, track.scales, [](Vec3 v) { return v; });
  // Mirroring across x keeps turns about x and reverses those about y and z, just as moves reverse
  // x alone.
  copy(source.turns, track.turns, [](Quat q) { return Quat(q.w, q.x, -q.y, -q.z); });
  return track;
}

std::shared_ptr<AnimClip> ReadClip(const pugi::xml_node& element, const std::string& name) {
  auto clip = std::make_shared<AnimClip>();
  clip->name = name;
  // Length and looping come before the nodes, since Sample and Mirror read them from the clip.
  // Zero and negative lengths become 0.01, so divisions by the length hold.
  clip->seconds = std::max(0.01f, element.attribute("seconds").as_float(1));
  if (!(clip->seconds <= longestClip)) throw std::runtime_error(Format("{} seconds are too long", clip->seconds));
  clip->loops = element.attribute("loops").as_bool();
  for (const pugi::xml_node& node : element.children("node")) {
    AnimClip::Track track;
    // Only nodes already read are found, so the source must stand above its mirror.
    if (const auto other = node.attribute("mirrors")) {
      const auto source = std::find_if(clip->tracks.begin(), clip->tracks.end(),
                                       [&](const AnimClip::Track& known) { return known.node == other.value(); });
      if (source == clip->tracks.end()) throw std::runtime_error(Format("no \"{}\" to mirror", other.value()));
      track = Mirror(*clip, *source, node.attribute("after").as_float());
    }
    // Parts given on the node itself replace the mirrored ones, so a node can mirror the turns and
    // have moves of its own. An attribute that is present but blank empties that part.
    const auto read = [&](const char* attribute) { return Sample(ReadKeys(node.attribute(attribute).value()), *clip); };
    if (node.attribute("move")) track.moves = read("move");
    if (node.attribute("scale")) track.scales = read("scale");
    if (node.attribute("turn")) track.turns = ToTurns(read("turn"));
    // Set after mirroring, which replaces the whole track and leaves its name empty.
    track.node = node.attribute("name").value();
    clip->tracks.push_back(std::move(track));
  }
  for (const pugi::xml_node& event : element.children("event"))
    clip->events.push_back(
        {event.attribute("at").as_float(), event.attribute("name").value(), event.attribute("argument").value()});
  return clip;
}

// Fills the controller it is given, which must outlive it. A throw leaves that controller half
// filled, so the caller has to drop it.
class ControllerReader {
 public:
  ControllerReader(AnimController& made, Bundle* bundle) : made(made), bundle(bundle) {}

  void Read(const pugi::xml_node& root) {
    using Value = AnimController::Value;
    // States and conditions refer to parameters by their index in this order. For floats "xSpeed
    // zSpeed", bools "Jump" and triggers "Throw", these are 0, 1, 2 and 3.
    for (const auto& [attribute, kind] : {std::pair{"floats", Value::Float},
                                          {"ints", Value::Int},
                                          {"bools", Value::Bool},
                                          {"triggers", Value::Trigger}})
      for (const std::string_view name : Split(root.attribute(attribute).value(), " "))
        if (!name.empty()) made.parameters.push_back({AnimName(name), kind});
    for (const pugi::xml_node& element : root.children("clip")) {
      const std::string name = element.attribute("name").value();
      std::shared_ptr<AnimClip> clip = ReadClip(element, name);
      // Everything but name and events comes from the earlier clip, including length and looping.
      // The events are saved first because the assignment overwrites them.
      if (const std::string like = element.attribute("like").value(); !like.empty()) {
        if (!made.clips[like]) throw std::runtime_error(Format("there is no clip \"{}\" before \"{}\"", like, name));
        const std::vector<AnimClip::Event> events = std::move(clip->events);
        *clip = *made.clips[like];
        clip->name = name;
        clip->events = events;
      }
      made.clips[name] = std::move(clip);
    }
    for (const pugi::xml_node& layer : root.children("layer")) ReadLayer(layer);
  }

 private:
  void ReadLayer(const pugi::xml_node& element) {
    AnimController::Layer& layer = made.layers.emplace_back();
    layer.mask = element.attribute("mask").value();
    layer.weight = element.attribute("weight").as_float(1);
    // All states are named before any is read, so a transition can lead to a later state. The list
    // also stops growing here, which keeps references to its states valid.
    for (const pugi::xml_node& state : element.children("state"))
      layer.states.push_back({AnimName(std::string_view(state.attribute("name").value()))});
    if (layer.states.empty()) throw std::runtime_error("a layer without states");
    size_t index = 0;
    for (const pugi::xml_node& state : element.children("state")) ReadState(state, layer, layer.states[index++]);
    layer.fromAny = ReadTransitions(element, layer);
  }

  void ReadState(const pugi::xml_node& element, const AnimController::Layer& layer, AnimController::State& state) {
    state.speed = element.attribute("speed").as_float(1);
    for (const std::string_view name : Split(element.attribute("by").value(), " "))
      if (!name.empty()) state.by.push_back(Parameter(name));
    if (const auto clip = element.attribute("clip")) AddMotion(state, clip.value(), "0");
    for (const pugi::xml_node& motion : element.children("motion"))
      AddMotion(state, motion.attribute("clip").value(), motion.attribute("at").value());
    state.transitions = ReadTransitions(element, layer);
  }

  // A motion stores the clip's name, not the clip, so replacing an entry in `clips` changes each
  // state that uses it. An `at` of "0.5" becomes (0.5, 0).
  void AddMotion(AnimController::State& state, const std::string& clip, std::string_view at) {
    const auto numbers = Split(at, ",");
    state.motions.push_back({clip, {ToFloat(numbers[0]), numbers.size() > 1 ? ToFloat(numbers[1]) : 0}});
    // Clips from the text, or loaded for an earlier motion, win over the bundle.
    if (made.clips.contains(clip)) return;
    made.clips[clip] = bundle ? bundle->Load<AnimClip>(clip) : nullptr;
    if (!made.clips[clip]) throw std::runtime_error(Format("there is no clip \"{}\"", clip));
  }

  std::vector<AnimController::Transition> ReadTransitions(const pugi::xml_node& element,
                                                          const AnimController::Layer& layer) {
    std::vector<AnimController::Transition> transitions;
    for (const pugi::xml_node& go : element.children("go")) {
      const AnimName to(std::string_view(go.attribute("to").value()));
      // Targets are sought in the same layer only, and kept as an index into its states.
      const auto target = std::find_if(layer.states.begin(), layer.states.end(),
                                       [&](const AnimController::State& state) { return state.name == to; });
      if (target == layer.states.end()) throw std::runtime_error(Format("there is no state \"{}\"", to.Text()));
      AnimController::Transition& transition = transitions.emplace_back();
      transition.to = static_cast<size_t>(target - layer.states.begin());
      transition.after = go.attribute("at").as_float();
      transition.blend = go.attribute("blend").as_float(transition.blend);
      for (const std::string_view condition : Split(go.attribute("when").value(), " "))
        if (!condition.empty()) transition.when.push_back(ReadCondition(condition));
      // With neither a condition nor a wait, the transition would fire as soon as the state began.
      if (transition.when.empty() && transition.after <= 0)
        throw std::runtime_error(Format("a way to \"{}\" that is always open", to.Text()));
    }
    return transitions;
  }

  // "Jump", "!Jump", "speed>0.1", "kind=2", "kind!2"
  AnimController::Condition ReadCondition(std::string_view text) {
    // All tests compare numbers: "Jump" means not equal to 0, "!Jump" equal to 0, and "speed>0.1"
    // greater than 0.1. The leading mark must be handled first, or the search below would find it
    // with no name before it. Callers pass no empty text.
    if (text[0] == '!') return {Parameter(text.substr(1)), '=', 0};
    const size_t test = text.find_first_of("<>=!");
    if (test == std::string_view::npos) return {Parameter(text), '!', 0};
    return {Parameter(text.substr(0, test)), text[test], ToFloat(text.substr(test + 1))};
  }

  size_t Parameter(std::string_view name) const {
    const AnimName wanted(name);
    for (size_t i = 0; i < made.parameters.size(); ++i)
      if (made.parameters[i].name == wanted) return i;
    throw std::runtime_error(Format("there is no parameter \"{}\"", name));
  }

  AnimController& made;
  Bundle* bundle;
};

// Runs `read` on the document's first element; null, with a log line, when that fails.
template <class T, class Read>
std::shared_ptr<T> ReadDocument(std::string_view xml, const std::string& name, Read read) {
  // Owns the nodes and their text, so `read` has to copy what it keeps.
  pugi::xml_document document;
  const pugi::xml_parse_result parsed = document.load_buffer(xml.data(), xml.size());
  std::string fault = parsed.description();
  if (parsed) try {
      return read(document.first_child());
    } catch (const std::exception& caught) {
      fault = caught.what();
    }
  LogWarning("animation {}: {}", name, fault);
  return nullptr;
}

std::string_view Text(const Bytes& bytes) { return {reinterpret_cast<const char*>(bytes.data()), bytes.size()}; }
// Cuts at the last dot only; a name without one stays whole.
std::string Plain(const std::string& file) { return file.substr(0, file.rfind('.')); }

const AssetParser<AnimClip> clipParser([](const Bytes& bytes, const std::string& name, Bundle&) {
  return std::static_pointer_cast<void>(AnimClip::Parse(Text(bytes), Plain(name)));
});
// Passes the bundle on, because motions and overrides may need assets from it.
const AssetParser<AnimController> controllerParser([](const Bytes& bytes, const std::string& name, Bundle& bundle) {
  return std::static_pointer_cast<void>(AnimController::Parse(Text(bytes), Plain(name), &bundle));
});

}  // namespace

// A known name gets its old id back, a new one the next free number. Ids depend on the order of
// first use, so they mean nothing outside this run.
AnimName::AnimName(std::string_view name) {
  Names& names = AllNames();
  const auto [place, isNew] = names.ids.emplace(name, static_cast<int>(names.texts.size()));
  if (isNew) names.texts.push_back(&place->first);
  id = place->second;
}

const std::string& AnimName::Text() const { return *AllNames().texts[static_cast<size_t>(id)]; }

std::shared_ptr<AnimClip> AnimClip::Parse(std::string_view xml, const std::string& name) {
  return ReadDocument<AnimClip>(xml, name, [&](const pugi::xml_node& root) { return ReadClip(root, name); });
}

std::shared_ptr<AnimController> AnimController::Parse(std::string_view xml, const std::string& name, Bundle* bundle) {
  return ReadDocument<AnimController>(xml, name, [&](const pugi::xml_node& root) {
    auto made = std::make_shared<AnimController>();
    if (std::string_view(root.name()) == "override") {
      const char* base = root.attribute("of").value();
      const auto original = bundle ? bundle->Load<AnimController>(base) : nullptr;
      // Copies the map but shares the clips, so the original controller stays unchanged and clips
      // that aren't overridden exist once.
      if (!original) throw std::runtime_error(Format("there is no controller \"{}\"", base));
      *made = *original;
      for (const pugi::xml_node& clip : root.children("clip")) {
        const std::string name = clip.attribute("name").value(), with = clip.attribute("with").value();
        // Looks in the original, not in the copy being changed, so two clips can trade places: A
        // with B and B with A.
        const auto own = original->clips.find(with);
        made->clips[name] = with.empty()                   ? ReadClip(clip, name)
                            : own != original->clips.end() ? own->second
                                                           : bundle->Load<AnimClip>(with);
      }
    } else {
      ControllerReader(*made, bundle).Read(root);
    }
    // Comes last, since the copy above brought the original's name along.
    made->name = name;
    return made;
  });
}
