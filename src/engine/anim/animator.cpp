/*
 * Plays animation controllers on the nodes of a scene. In the animation phase each active Animator
 * takes a step: Bind finds the nodes, Advance takes transitions and mixes the clips layer by
 * layer, Write places the nodes, and then the clip events are raised. The setters only store
 * parameter values, which the transitions read in the next step. Machine keeps pointers into its
 * controller, so whoever exchanges the controller or a clip has to call ListBones afterwards.
 */
#include "engine/anim/animator.h"

#include "engine/base/clock.h"
#include "engine/base/guard.h"
#include "engine/scene/engine.h"

namespace {

// Those that are enabled. The pointers don't own anything; OnDisabled has to take them out.
std::vector<Animator*> animators;
const RegisterComponent<Animator> registered;

// Where a node stands by itself, below its parent.
struct Place {
  Vec3 position{0}, scale{1};
  Quat rotation{1, 0, 0, 0};
};

// What clips do to it.
struct Pose {
  Vec3 move{0};
  Quat turn{1, 0, 0, 0};
  Vec3 scale{1};
};

// Sums of weighted values.
struct Mix {
  Vec3 move{0}, scale{0};
  Quat turn{0, 0, 0, 0};
  float moved = 0, turned = 0, scaled = 0;
};

// Samples are spread evenly over the pass: with five of them, 0.6 lies at 2.4 and blends samples 2
// and 3 by 0.4. The list must not be empty, or size() - 1 would wrap round; Add checks that
// before.
template <class T, class Blend>
T At(const std::vector<T>& samples, float fraction, Blend blend) {
  const float place = fraction * static_cast<float>(samples.size() - 1);
  const size_t index = std::min(static_cast<size_t>(place), samples.size() - 1);
  if (index + 1 == samples.size()) return samples[index];
  const float rest = place - static_cast<float>(index);
  return blend(samples[index], samples[index + 1], rest);
}

Vec3 Between(Vec3 a, Vec3 b, float t) { return a + (b - a) * t; }
// A quaternion and its negative are the same rotation. Without the change of sign, two nearly
// equal turns could cancel each other out. The sum isn't of unit length; whoever uses it as a
// rotation normalizes it.
Quat Sum(Quat sum, Quat turn, float weight) { return sum + turn * (glm::dot(sum, turn) < 0 ? -weight : weight); }
Quat Between(Quat a, Quat b, float t) { return glm::normalize(Sum(a * (1 - t), b, t)); }

// How much each clip counts when a state blends by one or two numbers: all of it at its own place, none at another's.
void FindShares(const std::vector<AnimController::Motion>& motions, Vec2 at, std::vector<float>& shares) {
  shares.assign(motions.size(), 1);
  float sum = 0;
  for (size_t i = 0; i < motions.size(); ++i) {
    for (const AnimController::Motion& other : motions) {
      const Vec2 way = other.at - motions[i].at;
      const float length = glm::dot(way, way);
      // Clips at the same place skip each other, as the length would divide by zero; they end up
      // with equal shares.
      if (length > 0) shares[i] = std::min(shares[i], Clamp01(1 - glm::dot(at - motions[i].at, way) / length));
    }
    sum += shares[i];
  }
  // The sum can't be zero: the clip nearest to `at` is at most halfway to any other and so keeps
  // at least 0.5.
  for (float& share : shares) share /= sum;
}

}  // namespace

struct Animator::Machine {
  // A state that plays or fades out.
  struct Playing {
    // An index into the layer's states, so it stays valid when Override copies the controller.
    size_t state;
    // Counted in runs through the state: 1.5 is the middle of the second.
    float passes = 0, before = -1;  // -1: nothing of it was played yet
    float share = 1, fadeIn = 0;    // fadeIn: share gained each second
  };
  struct Layer {
    // Holds at least one entry: Restart puts state 0 in, and Advance erases only what lies before
    // the last fully shown one. Current and Take rely on it.
    std::vector<Playing> playing;  // the last one is the current state
    float weight = 1;
  };
  // A node that some clip of the controller drives.
  struct Bone {
    std::string name;
    Ref<SceneObject> node;
    // Where it stood before it was first driven; poses are laid on top of this.
    Place own;
    // What any clip drives. Write leaves the rest to other code.
    bool moves = false, turns = false, scales = false;
    // One for each layer, filled by Bind: whether the layer's mask includes the node.
    std::vector<bool> inLayer;
    Pose pose;
    Mix mix;
  };

  std::shared_ptr<AnimController> controller;  // with the overrides
  std::vector<float> values;                   // of the parameters
  std::vector<Layer> layers;
  // What a motion plays, and which bone each of its tracks drives.
  struct Part {
    const AnimClip* clip;
    std::vector<size_t> boneOfTrack;
  };

  std::vector<Bone> bones;
  // The keys are addresses inside the controller, so a copied controller needs a new map.
  std::unordered_map<const AnimController::Motion*, Part> parts;
  // Outlives a change of controller, so that a node's posed place isn't mistaken for its own.
  std::vector<std::pair<Ref<SceneObject>, Place>> own;  // of all nodes that were ever driven
  std::map<std::string, Event<const std::string&>, std::less<>> handlers;
  uint32_t treeVersion = 0;
  bool bound = false;
  std::vector<const AnimClip::Event*> events;  // of this step
  std::vector<float> shares;

  // Sets all parameters to 0 and every layer to its first state, fully shown. Weights from
  // SetLayerWeight fall back to those of the controller.
  void Restart() {
    values.assign(controller ? controller->parameters.size() : 0, 0);
    layers.clear();
    if (!controller) return;
    for (const AnimController::Layer& layer : controller->layers) layers.push_back({{{0}}, layer.weight});
  }

  // Collects what the clips drive. The nodes themselves are looked for in Bind.
  void ListBones() {
    // Nodes the new clips don't drive would otherwise stay frozen in their last pose.
    for (const Bone& bone : bones)
      if (SceneObject* node = bone.node.Get()) PutBack(bone, *node);
    bones.clear();
    parts.clear();
    bound = false;
    if (!controller) return;
    std::map<const AnimClip*, std::vector<size_t>> boneOfTrack;
    for (const auto& [name, clip] : controller->clips) {
      if (!clip || boneOfTrack.contains(clip.get())) continue;  // one clip may have several names
      for (const AnimClip::Track& track : clip->tracks) {
        // Tracks of different clips that name the same node share one bone, so their values can be
        // mixed.
        auto bone =
            std::find_if(bones.begin(), bones.end(), [&](const Bone& known) { return known.name == track.node; });
        if (bone == bones.end()) {
          bones.push_back({track.node});
          bone = bones.end() - 1;
        }
        bone->moves |= !track.moves.empty();
        bone->turns |= !track.turns.empty();
        bone->scales |= !track.scales.empty();
        // Added in the order of the tracks, because Add pairs entry i with track i.
        boneOfTrack[clip.get()].push_back(static_cast<size_t>(bone - bones.begin()));
      }
    }
    // A motion whose clip isn't there gets no part; it plays nothing and adds nothing to the
    // length of the state.
    for (const AnimController::Layer& layer : controller->layers)
      for (const AnimController::State& state : layer.states)
        for (const AnimController::Motion& motion : state.motions)
          if (const auto found = controller->clips.find(motion.clip); found != controller->clips.end() && found->second)
            parts[&motion] = {found->second.get(), boneOfTrack[found->second.get()]};
  }

  static void PutBack(const Bone& bone, SceneObject& node) {
    if (bone.moves) node.SetLocalPosition(bone.own.position);
    if (bone.turns) node.SetLocalRotation(bone.own.rotation);
    if (bone.scales) node.SetLocalScale(bone.own.scale);
  }

  static Ref<SceneObject> FindNode(const SceneObject& root, const std::string& name) {
    // Tried as a path first. A bare name may then match a node at any depth, and the first one met
    // wins.
    if (Ref<SceneObject> found = root.Find(name)) return found;
    if (Contains(name, "/")) return {};
    Ref<SceneObject> found;
    root.Walk([&](SceneObject& object) {
      if (!found && object.Name() == name) found = object;
      return !found;
    });
    return found;
  }

  void Bind(SceneObject& root) {
    // Searching by name is done again only after ListBones or a change in the tree.
    if (bound && treeVersion == root.TreeVersion()) return;
    bound = true;
    treeVersion = root.TreeVersion();
    std::erase_if(own, [](const auto& known) { return !known.first; });
    std::vector<Ref<SceneObject>> masks;
    // A layer without a mask covers everything. If the named mask isn't found, the layer moves no
    // bone at all.
    for (const AnimController::Layer& layer : controller->layers)
      masks.push_back(layer.mask.empty() ? root : FindNode(root, layer.mask));
    for (Bone& bone : bones) {
      bone.node = FindNode(root, bone.name);
      if (!bone.node) continue;
      SceneObject& node = *bone.node;
      // The own place is read only once for each node. When the tree changes later, the node
      // already stands in a pose, and reading it again would add pose to pose.
      auto known = std::find_if(own.begin(), own.end(), [&](const auto& entry) { return entry.first == bone.node; });
      if (known == own.end())
        known = own.insert(known, {node, {node.LocalPosition(), node.LocalScale(), node.LocalRotation()}});
      bone.own = known->second;
      bone.inLayer.clear();
      for (const Ref<SceneObject>& mask : masks)
        bone.inLayer.push_back(mask && (bone.node == mask || node.IsBelow(*mask)));
    }
  }

  bool Holds(const AnimController::Condition& condition) const {
    // Ints, bools and triggers are stored as floats too, so one comparison serves all kinds.
    const float value = values[condition.parameter];
    switch (condition.test) {
      case '>':
        return value > condition.value;
      case '<':
        return value < condition.value;
      case '=':
        return value == condition.value;
      default:
        return value != condition.value;
    }
  }

  bool IsTrigger(const AnimController::Condition& condition) const {
    return controller->parameters[condition.parameter].kind == AnimController::Value::Trigger;
  }

  // A blend of 0.25 seconds gains a share of 4 per second; without a blend the state covers the
  // others at once. Starting at 0 leaves `before` at -1, so that an event at the very beginning is
  // raised; starting later skips the events up to that point.
  void Go(Layer& layer, size_t state, float blend, float from = 0) {
    layer.playing.push_back({state, from, from > 0 ? from : -1, blend > 0 ? 0.0f : 1.0f, blend > 0 ? 1 / blend : 0.0f});
  }

  // One transition at most. One from every state begins its own state anew only by a trigger.
  bool Take(Layer& layer, const std::vector<AnimController::Transition>& transitions, bool fromAny) {
    // Go adds to the same list and may move it, so this reference must not be used after that
    // call.
    const Playing& current = layer.playing.back();
    for (const AnimController::Transition& transition : transitions) {
      // `after` is counted in passes: 0.9 lets the transition open once nine tenths have played.
      if (current.passes < transition.after) continue;
      bool open = !fromAny || transition.to != current.state;
      for (const AnimController::Condition& condition : transition.when) open |= IsTrigger(condition);
      for (const AnimController::Condition& condition : transition.when) open = open && Holds(condition);
      if (!open) continue;
      // Used up only when the transition is really taken. The layers share the values, so a later
      // layer no longer sees the trigger in this step.
      for (const AnimController::Condition& condition : transition.when)
        if (IsTrigger(condition)) values[condition.parameter] = 0;
      Go(layer, transition.to, transition.blend);
      return true;
    }
    return false;
  }

  void Advance(float dt) {
    for (size_t index = 0; index < layers.size(); ++index) {
      Layer& layer = layers[index];
      const AnimController::Layer& rules = controller->layers[index];
      // Transitions from any state go first; the state's own are tried only if none of those was
      // taken.
      if (!Take(layer, rules.fromAny, true)) Take(layer, rules.states[layer.playing.back().state].transitions, false);
      for (Playing& playing : layer.playing) playing.share = std::min(1.0f, playing.share + playing.fadeIn * dt);
      // What a newer state covers wholly is over.
      size_t covering = layer.playing.size() - 1;
      while (covering > 0 && layer.playing[covering].share < 1) --covering;
      // With shares 1, 1 and 0.4, the first goes: the second hides it wholly, while the third
      // still lets the second through.
      layer.playing.erase(layer.playing.begin(), layer.playing.begin() + static_cast<std::ptrdiff_t>(covering));

      // The newest state takes its share, and the older ones divide what is left: at weight 1, a
      // new state with 0.25 leaves 0.75 to the one below.
      float rest = layer.weight;
      for (auto playing = layer.playing.rbegin(); playing != layer.playing.rend(); ++playing) {
        Play(rules.states[playing->state], *playing, index, rest * playing->share, dt);
        rest *= 1 - playing->share;
      }
      // Has to follow each layer, as it empties the mixes that the next one fills.
      Settle();
    }
  }

  void Play(const AnimController::State& state, Playing& playing, size_t layer, float weight, float dt) {
    Vec2 at(0);
    // The first parameter is x, the second y; with fewer, the remainder stays 0.
    for (size_t i = 0; i < std::min<size_t>(2, state.by.size()); ++i) at[static_cast<int>(i)] = values[state.by[i]];
    FindShares(state.motions, at, shares);
    float seconds = 0;
    // The length of a pass is blended as well: clips of 1 and 2 seconds with shares 0.75 and 0.25
    // give 1.25 seconds. All of them run through the same fraction, so their steps stay together.
    for (size_t i = 0; i < shares.size(); ++i)
      if (const Part* part = shares[i] > 0 ? PartOf(state.motions[i]) : nullptr)
        seconds += shares[i] * part->clip->seconds;
    const float before = playing.before;
    playing.passes += dt * state.speed / (seconds > 0 ? seconds : 1);
    // While time stands still, the start mark is kept, so the event at the beginning isn't lost.
    if (dt != 0) playing.before = playing.passes;
    // Time has already moved on above, so a hidden layer keeps running, but poses nothing and
    // raises no events.
    if (weight <= 0) return;
    for (size_t i = 0; i < shares.size(); ++i) {
      const Part* part = shares[i] > 0 ? PartOf(state.motions[i]) : nullptr;
      if (!part) continue;
      // A looping clip at 2.3 passes shows 0.3; another one holds its last sample.
      const float pass = part->clip->loops ? playing.passes - std::floor(playing.passes) : Clamp01(playing.passes);
      Add(*part, pass, layer, weight * shares[i]);
      if (dt != 0) Collect(*part->clip, before, playing.passes);
    }
  }

  const Part* PartOf(const AnimController::Motion& motion) const {
    const auto found = parts.find(&motion);
    return found == parts.end() ? nullptr : &found->second;
  }

  // Events that lie between two moments, the first moment of all included.
  void Collect(const AnimClip& clip, float from, float to) {
    // An event at 0.5 seconds of a looping clip of 2 seconds lies at 0.25 of each pass. Between
    // 0.9 and 1.3, pass 0 gives 0.25, which is over already, and pass 1 gives 1.25, which is
    // raised. A clip that doesn't loop looks at its first pass only.
    for (const AnimClip::Event& event : clip.events) {
      const float at = event.at / clip.seconds;
      for (float pass = clip.loops ? std::max(0.0f, std::floor(from)) : 0; pass + at <= to; ++pass) {
        if (pass + at > from) events.push_back(&event);
        if (!clip.loops) break;
      }
    }
  }

  void Add(const Part& part, float pass, size_t layer, float weight) {
    for (size_t i = 0; i < part.boneOfTrack.size(); ++i) {
      Bone& bone = bones[part.boneOfTrack[i]];
      if (!bone.node || !bone.inLayer[layer]) continue;
      const AnimClip::Track& track = part.clip->tracks[i];
      const auto between = [](const auto& a, const auto& b, float t) { return Between(a, b, t); };
      // Each kind of value sums its own weight, so a clip without such a track doesn't pull the
      // mean towards zero.
      if (!track.moves.empty()) bone.mix.move += At(track.moves, pass, between) * weight, bone.mix.moved += weight;
      if (!track.scales.empty()) bone.mix.scale += At(track.scales, pass, between) * weight, bone.mix.scaled += weight;
      if (!track.turns.empty())
        bone.mix.turn = Sum(bone.mix.turn, At(track.turns, pass, between), weight), bone.mix.turned += weight;
    }
  }

  // Lays a layer over those before it.
  void Settle() {
    for (Bone& bone : bones) {
      // The mean of the clips is laid over the pose so far by their total weight: at 0.4, four
      // tenths of the way. The first layer starts from the neutral pose. Taking the mix out leaves
      // it empty for the next layer.
      const Mix mix = std::exchange(bone.mix, {});
      if (mix.moved > 0) bone.pose.move = Between(bone.pose.move, mix.move / mix.moved, std::min(1.0f, mix.moved));
      if (mix.scaled > 0)
        bone.pose.scale = Between(bone.pose.scale, mix.scale / mix.scaled, std::min(1.0f, mix.scaled));
      if (mix.turned > 0)
        bone.pose.turn = Between(bone.pose.turn, glm::normalize(mix.turn), std::min(1.0f, mix.turned));
    }
  }

  void Write() {
    for (Bone& bone : bones) {
      // Starts the next step from the neutral pose, even if the node is gone.
      const Pose pose = std::exchange(bone.pose, {});
      SceneObject* node = bone.node.Get();
      if (!node) continue;
      // Clips are relative to the node's own place: moves are added, turns applied after its
      // rotation, scales multiplied.
      if (bone.moves) node->SetLocalPosition(bone.own.position + pose.move);
      if (bone.turns) node->SetLocalRotation(bone.own.rotation * pose.turn);
      if (bone.scales) node->SetLocalScale(bone.own.scale * pose.scale);
    }
  }

  int Find(AnimName name) const {
    if (controller)
      for (size_t i = 0; i < controller->parameters.size(); ++i)
        if (controller->parameters[i].name == name) return static_cast<int>(i);
    return -1;
  }
  float Get(AnimName name) const {
    const int found = Find(name);
    // An unknown name reads as 0; Has tells it apart from a real 0.
    return found < 0 ? 0 : values[static_cast<size_t>(found)];
  }
  const Playing* Current(int layer) const {
    const auto index = static_cast<size_t>(layer);
    // A negative layer becomes a huge index here and gives null too.
    return index < layers.size() ? &layers[index].playing.back() : nullptr;
  }
};

// The handlers of clip events may do anything, also to animators.
class AnimationStep {
 public:
  static void Run() {
    // A copy, since handlers may enable or disable animators and so change the list during the
    // loop.
    const std::vector<Ref<Animator>> all(animators.begin(), animators.end());
    for (const Ref<Animator>& animator : all)
      if (animator && animator->Object().Active()) Guarded("animation", [&] { Step(*animator); });
  }

 private:
  static void Step(Animator& animator) {
    Animator::Machine& machine = *animator.machine;
    if (!machine.controller) return;
    const std::shared_ptr<AnimController> keeps = machine.controller;  // the events lie in it
    machine.Bind(animator.Object());
    machine.Advance(Time::Delta() * animator.speed);
    machine.Write();
    // A handler may destroy the animator, and the machine with it; the check before each event
    // stops the loop then.
    const LifeMark life(animator);
    // Raised after Write, so handlers find the nodes in their new pose. The list is emptied first
    // and doesn't carry over to the next step.
    for (const AnimClip::Event* event : std::exchange(machine.events, {})) {
      if (life.Over()) return;
      const auto handlers = machine.handlers.find(event->name);
      if (handlers != machine.handlers.end()) handlers->second.Raise(event->argument);
    }
  }
};
static const InPhase step(Phase::Animation, AnimationStep::Run);

Animator::Animator() : machine(new Machine) {}
Animator::~Animator() = default;

void Animator::OnFieldsSet() { SetController(controller); }

void Animator::OnEnabled() { animators.push_back(this); }

void Animator::OnDisabled() {
  std::erase(animators, this);
  // Shown again, it begins anew; a component that was only switched off goes on.
  if (!Object().Active()) machine->Restart();
}

void Animator::SetController(std::shared_ptr<AnimController> next) {
  controller = std::move(next);
  machine->controller = controller;
  machine->Restart();
  // The bones of the former controller are still listed at this point, which lets ListBones put
  // their nodes back.
  machine->ListBones();
}

void Animator::Override(std::string_view clip, std::shared_ptr<AnimClip> with) {
  if (!machine->controller || !machine->controller->clips.contains(clip)) return;
  // The controller may be shared with other animators, so the first override makes a copy and
  // later ones change that copy. States and parameters are the same in both, so playing goes on,
  // and `controller` can still be asked for names.
  if (machine->controller == controller) machine->controller = std::make_shared<AnimController>(*controller);
  machine->controller->clips.find(clip)->second = std::move(with);
  // Needed even for a single clip: the parts still point to the former clip and, after a copy,
  // into the former controller.
  machine->ListBones();
}

static void Write(const Animator& animator, int parameter, float value, AnimController::Value kind,
                  std::vector<float>& values) {
  // Unknown names and inactive objects are ignored, and so is a parameter of another kind: setting
  // an int on a float changes nothing.
  if (parameter < 0 || !animator.Object().Active()) return;
  const auto index = static_cast<size_t>(parameter);
  if (animator.controller->parameters[index].kind == kind) values[index] = value;
}
void Animator::Set(AnimName parameter, float value) {
  Write(*this, machine->Find(parameter), value, AnimController::Value::Float, machine->values);
}
void Animator::Set(AnimName parameter, int value) {
  Write(*this, machine->Find(parameter), static_cast<float>(value), AnimController::Value::Int, machine->values);
}
void Animator::Set(AnimName parameter, bool value) {
  Write(*this, machine->Find(parameter), value ? 1 : 0, AnimController::Value::Bool, machine->values);
}
// Stays set until a transition uses it, ResetTrigger clears it or the machine restarts.
void Animator::Trigger(AnimName parameter) {
  Write(*this, machine->Find(parameter), 1, AnimController::Value::Trigger, machine->values);
}
void Animator::ResetTrigger(AnimName parameter) {
  Write(*this, machine->Find(parameter), 0, AnimController::Value::Trigger, machine->values);
}

float Animator::GetFloat(AnimName parameter) const { return machine->Get(parameter); }
int Animator::GetInt(AnimName parameter) const { return Truncate(static_cast<double>(machine->Get(parameter))); }
bool Animator::GetBool(AnimName parameter) const { return machine->Get(parameter) != 0; }
bool Animator::Has(AnimName parameter) const { return machine->Find(parameter) >= 0; }
int Animator::LayerCount() const { return static_cast<int>(machine->layers.size()); }

// False for a layer beyond the last; the layer must not be negative.
bool Animator::HasState(AnimName state, int layer) const {
  if (layer >= LayerCount()) return false;
  const auto& states = controller->layers[static_cast<size_t>(layer)].states;
  return std::any_of(states.begin(), states.end(), [&](const auto& known) { return known.name == state; });
}

// Begins the state anew even if it is already the current one. `from` is in passes, so 0.5 starts
// in the middle.
void Animator::Play(AnimName state, int layer, float blendSeconds, float from) {
  if (!HasState(state, layer) || !Object().Active()) return;
  const auto index = static_cast<size_t>(layer);
  const auto& states = controller->layers[index].states;
  const auto found = std::find_if(states.begin(), states.end(), [&](const auto& known) { return known.name == state; });
  machine->Go(machine->layers[index], static_cast<size_t>(found - states.begin()), blendSeconds, from);
}

// The newest state, also while it is still fading in.
AnimName Animator::State(int layer) const {
  const Machine::Playing* current = machine->Current(layer);
  return current ? controller->layers[static_cast<size_t>(layer)].states[current->state].name : AnimName("");
}
float Animator::StateTime(int layer) const {
  const Machine::Playing* current = machine->Current(layer);
  return current ? current->passes : 0;
}
bool Animator::InTransition(int layer) const {
  const Machine::Playing* current = machine->Current(layer);
  return current && current->share < 1;
}
void Animator::SetLayerWeight(int layer, float weight) {
  if (layer < LayerCount()) machine->layers[static_cast<size_t>(layer)].weight = Clamp01(weight);
}

// Handlers belong to the name of the event and not to a clip, so they stay when the controller
// changes.
void Animator::On(std::string_view event, const Tracked& owner, std::function<void(const std::string&)> handler) {
  machine->handlers[std::string(event)].Add(owner, std::move(handler));
}
