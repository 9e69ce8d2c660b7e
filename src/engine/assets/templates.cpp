/*
 * Builds a tree of scene objects from XML, and makes textures and sprites from picture files.
 * Parse loads the text and hands the root element to a Builder, which walks the elements, adds
 * their components and sets fields from attributes by the reflected field tables. References are
 * only noted on the way and resolved once the whole tree stands; then the views are checked for
 * unbound members and the components told that their fields are set. Mistakes in a template don't
 * stop the building: they go into the caller's list, or into the log.
 */
#include "engine/assets/templates.h"

#include <pugixml.hpp>

#include "engine/assets/bundle.h"
#include "engine/base/log.h"
#include "engine/render/particles.h"
#include "engine/scene/component.h"
#include "engine/ui/widgets.h"

namespace {

// What flat elements get unless they name a layer, and also the nodes that MakeScroll adds.
constexpr int interfaceLayer = 5;

// What an element puts on its node. All but the last group are interface nodes and have a rectangle.
struct Element {
  std::string_view name;
  // Added in this order. SetField gives an attribute to the first component that has such a field,
  // so the order decides between two that share a name.
  std::vector<std::string_view> components;
  // Attributes the element starts with; a style or the node itself overrides them.
  std::vector<std::pair<std::string_view, std::string_view>> values;
  bool flat = true;
};
const std::vector<Element>& Elements() {
  static const std::vector<Element> elements = {
      {"window", {}, {{"anchors", "fill"}}},
      {"node", {}, {}},
      {"image", {"Image"}, {}},
      {"raw", {"RawImage"}, {}},
      {"text", {"Text"}, {{"takesTouches", "false"}}},
      {"button", {"Image", "Button"}, {}},
      {"toggle", {"Image", "Toggle"}, {}},
      {"slider", {"Image", "Slider"}, {}},
      {"input", {"Image", "InputField"}, {}},
      {"dropdown", {"Image", "DropDown"}, {}},
      {"scroll", {"Image", "ScrollView"}, {{"colour", "#ffffff00"}}},
      {"list", {"Image", "ScrollView", "RecycledList"}, {{"colour", "#ffffff00"}}},
      {"row", {"Layout"}, {{"kind", "row"}}},
      {"column", {"Layout"}, {{"kind", "column"}}},
      {"grid", {"Layout"}, {{"kind", "grid"}}},
      {"canvas", {"Canvas"}, {{"anchors", "fill"}}},
      {"group", {"Group"}, {}},
      {"mask", {"Mask"}, {}},
      {"stage", {"RawImage", "Stage"}, {}},
      {"object", {}, {}, false},
      {"scene", {}, {}, false},
      {"model", {}, {}, false},
      {"bone", {}, {}, false},
      {"shape", {"MeshVisual"}, {}, false},
      {"camera", {"Camera"}, {}, false},
      {"light", {"Light"}, {}, false},
      {"particles", {"Particles"}, {}, false},
      {"trail", {"Trail"}, {}, false},
  };
  return elements;
}

// Attributes that the parser itself understands.
constexpr std::string_view ownAttributes =
    " name active tag layer rect anchors pivot offsets place turn scale bind view style components ";
// MakeShape reads these itself. The list only keeps them from being reported as unknown.
constexpr std::string_view shapeAttributes =
    " shape size rounding radius height top segments cells colour shader outline splashed ";
constexpr std::string_view repeatAttributes = " count dx dy dz ";

// Corners as shares of the parent, from 0 to 1, with y upwards: "top" is 0.5, 1.
struct Anchors {
  std::string_view name;
  Vec2 min, max;
};
// Equal corners make a point, to which the rectangle keeps its distance. Different ones stretch it
// with the parent: "topside" runs from 0, 1 to 1, 1 and so stretches in width only.
constexpr Anchors namedAnchors[] = {
    {"fill", {0, 0}, {1, 1}},        {"centre", {0.5f, 0.5f}, {0.5f, 0.5f}}, {"left", {0, 0.5f}, {0, 0.5f}},
    {"right", {1, 0.5f}, {1, 0.5f}}, {"top", {0.5f, 1}, {0.5f, 1}},          {"bottom", {0.5f, 0}, {0.5f, 0}},
    {"topleft", {0, 1}, {0, 1}},     {"topright", {1, 1}, {1, 1}},           {"bottomleft", {0, 0}, {0, 0}},
    {"bottomright", {1, 0}, {1, 0}}, {"leftside", {0, 0}, {0, 1}},           {"rightside", {1, 0}, {1, 1}},
    {"topside", {0, 1}, {1, 1}},     {"bottomside", {0, 0}, {1, 0}},
};

// The place in the list is the number of the enum's value: "upper" is 1. A list must therefore
// follow the order of the enum it names.
std::map<std::string_view, std::vector<std::string>>& EnumNames() {
  static std::map<std::string_view, std::vector<std::string>> names = {
      {"Align", {"upperLeft", "upper", "upperRight", "left", "middle", "right", "lowerLeft", "lower", "lowerRight"}},
      {"FillMethod", {"horizontal", "vertical", "radial90", "radial180", "radial360"}},
      {"InputKind", {"any", "number", "password"}},
      {"Layout::Kind", {"row", "column", "grid"}},
      {"CameraClear", {"colour", "depth", "nothing"}},
  };
  return names;
}

// The blanks on both sides make it match whole words: "top" is not found in " topside ". The lists
// need a blank at both ends for that.
bool Names(std::string_view list, std::string_view name) { return Contains(list, Format(" {} ", name)); }

// Makes one tree and is used up by it: the notes on views and references, the counters and the
// shared materials belong to a single template.
class Builder {
 public:
  Builder(const std::string& file, std::string_view source, Bundle* bundle, std::vector<TemplateFault>* faults)
      : file(file), source(source), bundle(bundle), faults(faults) {}

  std::shared_ptr<SceneObject> Build(const pugi::xml_node& root) {
    auto made = SceneObject::MakeTemplate(root.attribute("name").as_string(root.name()));
    Fill(*made, root, nullptr);
    // Waits until the tree is complete, as a path may lead to a node that comes later in the text.
    for (const auto& [component, field, path, line] : references) Resolve(*made, component, *field, path, line);
    // After the references, because a member that an attribute has pointed somewhere counts as
    // bound.
    for (const View& view : views) CheckView(view);
    // Last, so that a component finds its own fields and those of the others filled.
    made->Walk([](SceneObject& object) {
      for (Component* component : object.Components()) component->OnFieldsSet();
      return true;
    });
    return made;
  }

 private:
  // A component whose members the nodes below it can bind to. The name and line serve the
  // messages.
  struct View {
    Component* component;
    const Type* type;
    std::string name;
    int line;
  };
  // An attribute that points to another node, put off until Resolve. It keeps its own copy of the
  // text, since the node may belong to a part's copy that is gone by then.
  struct Reference {
    Component* component;
    const Field* field;
    std::string path;
    int line;
  };

  int LineOf(const pugi::xml_node& node) const {
    // pugixml gives -1 when it doesn't know the place; that is taken as the start of the text.
    const auto offset = std::min(static_cast<size_t>(std::max<ptrdiff_t>(0, node.offset_debug())), source.size());
    return 1 + static_cast<int>(std::count(source.begin(), source.begin() + static_cast<std::ptrdiff_t>(offset), '\n'));
  }

  template <class... Args>
  void Fault(const pugi::xml_node& node, std::string_view format, const Args&... args) {
    // Inside a part the line is that of the outermost <use>, since the part's nodes don't stand in
    // this source.
    FaultAt(inPart ? partLine : LineOf(node), Format(format, args...));
  }
  void FaultAt(int line, const std::string& text) {
    if (faults)
      faults->push_back({file, line, text});
    else
      LogWarning("{}:{}: {}", file, line, text);
  }

  // The value of an attribute, or `otherwise` where it is left out.
  template <class T>
  T Read(const pugi::xml_node& node, std::string_view name, std::string_view text, T otherwise) {
    // An empty text counts as left out. The type of `otherwise` decides how the text is read, so a
    // caller who wants a float must pass 0.0f and not 0.
    if (!text.empty() && !FromText(TypeOf<T>(), &otherwise, text)) Fault(node, "{}=\"{}\" can't be read", name, text);
    return otherwise;
  }

  // Attributes of the node, then of its style, then of its element: the first one counts.
  std::string_view Value(const pugi::xml_node& node, const Element& element, const char* name) const {
    // An attribute that is present but empty counts too: it hides the value of the style and of
    // the element.
    if (const auto own = node.attribute(name)) return own.value();
    if (const auto style = StyleOf(node))
      if (const auto value = style.attribute(name)) return value.value();
    for (const auto& [key, value] : element.values)
      if (key == name) return value;
    return {};
  }

  // A built-in file of styles or parts; each is read once.
  static pugi::xml_document& Shared(const std::string& file = "style") {
    // Shared by all builders. Adding a file doesn't move the others, so the references handed out
    // stay good. A file that is missing stays as an empty document and is not asked for again.
    static std::map<std::string, pugi::xml_document> documents;
    const auto [document, isNew] = documents.try_emplace(file);
    if (isNew) document->second.load_string(BuiltIn::Text(file).c_str());
    return document->second;
  }

  static pugi::xml_node StyleOf(const pugi::xml_node& node) {
    const char* name = node.attribute("style").value();
    return *name ? Shared().child("styles").find_child_by_attribute("style", "name", name) : pugi::xml_node();
  }

  // "figures/Person" is a part of the built-in file "figures".
  pugi::xml_node PartOf(const pugi::xml_node& node) {
    const char* name = node.attribute("part").value();
    // Splits at the first slash: "figures" is the file, "Person" the name of the part in it.
    if (const char* slash = std::strchr(name, '/'))
      return Shared({name, slash}).child("parts").find_child_by_attribute("part", "name", slash + 1);
    // Read when the first part without a slash is wanted, and only once, even if the bundle has
    // none. Its parts come before the built-in ones, so a bundle can replace a part by giving its
    // own the same name.
    if (bundle && !ownPartsRead) {
      ownPartsRead = true;
      if (bundle->Has("parts")) ownParts.load_string(bundle->Text("parts").c_str());
    }
    for (const pugi::xml_node& parts : {ownParts.child("parts"), Shared().child("styles")})
      if (const pugi::xml_node part = parts.find_child_by_attribute("part", "name", name)) return part;
    return {};
  }

  // Makes the node what its element says. The order counts: the components must exist before
  // attributes can find their fields, and children come after the node's own fields, so that a
  // view is known before they bind to it. An unknown element leaves an empty node and its children
  // are not built.
  void Fill(SceneObject& object, const pugi::xml_node& node, const View* outerView) {
    const Element* element = nullptr;
    for (const Element& known : Elements())
      if (known.name == node.name()) element = &known;
    if (!element) {
      Fault(node, "unknown element <{}>", std::string_view(node.name()));
      return;
    }
    const auto value = [&](const char* name) { return Value(node, *element, name); };
    // Set first, so that the next line can fall back on it when no layer is given or the text
    // can't be read.
    object.SetLayer(element->flat ? interfaceLayer : 0);
    object.SetLayer(Read(node, "layer", value("layer"), object.Layer()));
    object.SetTag(value("tag"));
    if (element->flat) PlaceRect(object, node, *element);
    PlaceObject(object, node, *element);
    for (const std::string_view component : element->components) AddComponent(object, node, component);
    if (const auto more = value("components"); !more.empty())
      for (const std::string_view component : Split(more, ", "))
        if (!component.empty()) AddComponent(object, node, component);

    // Children bind to the nearest view above them. The node's own `bind` still means the outer
    // one, so that a view can itself be a member of the view around it.
    const View* view = outerView;
    if (const auto name = value("view"); !name.empty())
      if (Component* component = AddComponent(object, node, name); component && component->Type().fields) {
        views.push_back({component, &component->Type().fields(), std::string(name), LineOf(node)});
        // The pointer outlives later additions because `views` is a deque, which doesn't move its
        // elements when it grows at the end. A vector would break this.
        view = &views.back();
      }
    if (element->name == "shape") MakeShape(object, node, *element);
    // From the weakest to the strongest: element, style, node. The later one overwrites, which
    // gives the same precedence as Value.
    for (const auto& [key, text] : element->values) SetField(object, node, key, text);
    // What fits no field here is passed over without a message, unlike the node's own attributes
    // below.
    if (const pugi::xml_node style = StyleOf(node))
      for (const pugi::xml_attribute& attribute : style.attributes())
        SetField(object, node, attribute.name(), attribute.value());
    else if (node.attribute("style"))
      Fault(node, "unknown style \"{}\"", std::string_view(node.attribute("style").value()));
    // SetField is called first and for each attribute, so a name that the parser understands
    // itself still reaches a component that has such a field.
    for (const pugi::xml_attribute& attribute : node.attributes())
      if (!SetField(object, node, attribute.name(), attribute.value()) && !Names(ownAttributes, attribute.name()) &&
          !(element->name == "shape" && Names(shapeAttributes, attribute.name())))
        Fault(node, "nothing here has a \"{}\"", std::string_view(attribute.name()));
    if (const auto bind = value("bind"); !bind.empty()) Bind(object, node, outerView, bind);

    // What is written inside a scrolling element has to land in the moving part, not beside the
    // viewport.
    SceneObject* inside = &object;
    if (element->name == "scroll" || element->name == "list") inside = MakeScroll(object, node);
    for (const pugi::xml_node& child : node.children()) AddChild(*inside, child, view);
    if (!Read(node, "active", value("active"), true)) object.SetActive(false);
  }

  bool IsTooLarge(const pugi::xml_node& node) {
    // `nodes` never goes down, so once it is over the limit everything that follows is refused.
    // `nesting` does, so branches that lie less deep are still built.
    if (nesting <= deepest && nodes <= mostNodes) return false;
    // Reported once; otherwise each node left out would add a line.
    if (!std::exchange(tooLarge, true)) Fault(node, "the template is too large, or its nodes lie too deep");
    return true;
  }

  void AddChild(SceneObject& parent, const pugi::xml_node& node, const View* view) {
    const std::string_view kind = node.name();
    if (node.type() == pugi::node_pcdata) Fault(node, "\"{}\" belongs into an attribute", Trim(node.value()));
    if (node.type() != pugi::node_element) return;
    // Counted before the test, so this node is part of what the test looks at.
    const Inside inside(*this);
    if (IsTooLarge(node)) return;
    if (kind == "component") {
      // Adds to the parent and makes no node. The attributes go straight to this component, which
      // reaches a field that an earlier component of the same node would otherwise catch.
      const char* name = node.attribute("class").value();
      if (Component* component = AddComponent(parent, node, name))
        for (const pugi::xml_attribute& attribute : node.attributes())
          if (std::string_view(attribute.name()) != "class")
            SetComponentField(*component, node, attribute.name(), attribute.value());
      return;
    }
    if (kind == "repeat") {
      const auto number = [&](const char* name, auto otherwise) {
        return Read(node, name, node.attribute(name).value(), otherwise);
      };
      const int count = std::min(number("count", 1), mostNodes);
      const Vec3 step(number("dx", 0.0f), number("dy", 0.0f), number("dz", 0.0f));
      for (const pugi::xml_attribute& attribute : node.attributes())
        if (!Names(repeatAttributes, attribute.name()))
          Fault(node, "<repeat> has no \"{}\"", std::string_view(attribute.name()));
      // Each round counts as a node of its own, so that nested repeats with nothing in them reach
      // the limit too.
      for (int i = 0; i < count && !IsTooLarge(node); ++i, ++nodes) {
        // Marks where this round's nodes begin, since one round may make several.
        const size_t before = parent.ChildCount();
        for (const pugi::xml_node& child : node.children()) AddChild(parent, child, view);
        for (size_t k = before; k < parent.ChildCount(); ++k) {
          SceneObject& made = *parent.Child(k);
          // With count 3, dx 10 and a node "Card" at x = 5, the result is "Card", "Card1" and
          // "Card2" at 5, 15 and 25. The first keeps its name, so paths to it work as without the
          // repeat.
          if (i) made.SetName(made.Name() + std::to_string(i));
          made.SetLocalPosition(made.LocalPosition() + step * static_cast<float>(i));
        }
      }
      return;
    }
    if (kind == "use") {
      UsePart(parent, node, view);
      return;
    }
    SceneObject& child = *SceneObject::Make(node.attribute("name").as_string(node.name()), parent);
    Fill(child, node, view);
  }

  // The part's root, with the attributes of the place that uses it on top.
  void UsePart(SceneObject& parent, const pugi::xml_node& node, const View* view) {
    const pugi::xml_node part = PartOf(node);
    if (!part) {
      Fault(node, "unknown part \"{}\"", std::string_view(node.attribute("part").value()));
      return;
    }
    // Counts parts that are being built inside one another. A part that uses itself, directly or
    // through others, would otherwise never end.
    if (depth > 20) {
      Fault(node, "parts use each other in a circle");
      return;
    }
    // A copy, so that the attributes set below don't change the part for its next use. It lives
    // only until this call returns.
    pugi::xml_document copy;
    // Only the first node inside the part is taken; it is the root.
    pugi::xml_node merged = copy.append_copy(part.first_child());
    for (const pugi::xml_attribute& attribute : node.attributes()) {
      const std::string_view name = attribute.name();
      if (name == "part") continue;
      // "Num.text" reaches into the part.
      const size_t point = name.rfind('.');
      // "Row.Num.text" goes from the root to its child named "Row", on to that one's child "Num",
      // and sets "text" there. Each step looks at direct children only, and a step that fails
      // makes the rest fail too.
      pugi::xml_node target = merged;
      if (point != std::string_view::npos)
        for (const std::string_view step : Split(name.substr(0, point), "."))
          target = target.find_child_by_attribute("name", std::string(step).c_str());
      if (!target) {
        Fault(node, "the part has no node for \"{}\"", name);
        continue;
      }
      const std::string key(point == std::string_view::npos ? name : name.substr(point + 1));
      // Taken out first, so that the node doesn't end up with the same attribute twice.
      target.remove_attribute(key.c_str());
      target.append_attribute(key.c_str()) = attribute.value();
    }
    // Children of the <use> come behind the part's own.
    for (const pugi::xml_node& child : node.children()) merged.append_copy(child);
    // Only the outermost use stands in this source, so a part within a part must neither change
    // the line nor end the state.
    const bool outermost = !std::exchange(inPart, true);
    if (outermost) partLine = LineOf(node);
    ++depth;
    AddChild(parent, merged, view);
    --depth;
    if (outermost) inPart = false;
  }

  // Order matters: anchors first, because they decide what the offsets are measured from, then the
  // pivot, then the size. Where both `rect` and `offsets` are given, the latter win.
  void PlaceRect(SceneObject& object, const pugi::xml_node& node, const Element& element) {
    Rect& rect = *object.Add<Rect>();
    const auto value = [&](const char* name) { return Value(node, element, name); };
    if (const auto anchors = value("anchors"); !anchors.empty()) {
      const auto named = std::find_if(std::begin(namedAnchors), std::end(namedAnchors),
                                      [&](const Anchors& known) { return known.name == anchors; });
      // Numbers instead of a name are the lower left corner, then the upper right one.
      Vec4 numbers;
      if (named != std::end(namedAnchors))
        rect.SetAnchors(named->min, named->max);
      else if (FromText(TypeOf<Vec4>(), &numbers, anchors))
        rect.SetAnchors({numbers.x, numbers.y}, {numbers.z, numbers.w});
      else
        Fault(node, "unknown anchors \"{}\"", anchors);
    }
    if (const auto pivot = value("pivot"); !pivot.empty()) {
      Vec2 point;
      if (FromText(TypeOf<Vec2>(), &point, pivot))
        rect.SetPivot(point);
      else
        Fault(node, "pivot=\"{}\" is not two numbers", pivot);
    }
    const bool stretched = rect.AnchorMin() != rect.AnchorMax();
    // A stretched rectangle fills its anchors exactly until `rect` or `offsets` says otherwise.
    if (stretched) rect.SetOffsetMin({0, 0}), rect.SetOffsetMax({0, 0});
    Vec4 numbers;
    // Centre and size, as seen from the anchors.
    if (const auto place = value("rect"); !place.empty()) {
      if (FromText(TypeOf<Vec4>(), &numbers, place)) {
        // The numbers 10, 20, 100, 40 put the centre at 10, 20 and give offsets of -40, 0 and 60,
        // 40.
        const Vec2 size(numbers.z, numbers.w), centre(numbers.x, numbers.y);
        rect.SetOffsetMin(centre - size * 0.5f);
        rect.SetOffsetMax(centre + size * 0.5f);
      } else {
        Fault(node, "rect=\"{}\" is not four numbers", place);
      }
    }
    // Distances inwards: left, bottom, right, top.
    if (const auto offsets = value("offsets"); !offsets.empty()) {
      if (FromText(TypeOf<Vec4>(), &numbers, offsets)) {
        rect.SetOffsetMin({numbers.x, numbers.y});
        // Right and top are turned round, since offsets count to the right and upwards: 8 on each
        // side gives 8, 8 and -8, -8.
        rect.SetOffsetMax({-numbers.z, -numbers.w});
      } else {
        Fault(node, "offsets=\"{}\" is not four numbers", offsets);
      }
    }
  }

  void PlaceObject(SceneObject& object, const pugi::xml_node& node, const Element& element) {
    Vec3 numbers;
    // False also when the text can't be read, so that `numbers`, which the three share, is used
    // only after a successful read.
    const auto read = [&](const char* name) {
      const auto text = Value(node, element, name);
      if (text.empty()) return false;
      if (FromText(TypeOf<Vec3>(), &numbers, text)) return true;
      Fault(node, "{}=\"{}\" is not three numbers", std::string_view(name), text);
      return false;
    };
    if (read("place")) object.SetLocalPosition(numbers);
    if (read("turn")) object.SetLocalEuler(numbers);
    if (read("scale")) object.SetLocalScale(numbers);
  }

  Component* AddComponent(SceneObject& object, const pugi::xml_node& node, std::string_view name) {
    const ComponentType* type = FindComponentType(name);
    // A class can be known and still have no way to be made from here; both cases are reported
    // alike.
    if (!type || !type->make) {
      Fault(node, "unknown component \"{}\"", name);
      return nullptr;
    }
    return object.AddComponent(*type);
  }

  // False when none of the object's components has such a field.
  bool SetField(SceneObject& object, const pugi::xml_node& node, std::string_view name, std::string_view text) {
    for (Component* component : object.Components()) {
      if (!component->Type().fields) continue;
      if (component->Type().fields().Find(name)) {
        SetComponentField(*component, node, name, text);
        return true;
      }
    }
    return false;
  }

  void SetComponentField(Component& component, const pugi::xml_node& node, std::string_view name,
                         std::string_view text) {
    const Field* field = component.Type().fields ? component.Type().fields().Find(name) : nullptr;
    if (!field) {
      Fault(node, "{} has no \"{}\"", component.Type().name, name);
      return;
    }
    const Type& type = field->type();
    // The field table holds offsets from the start of the component, so the value is reached
    // without knowing its class.
    void* value = reinterpret_cast<char*>(&component) + field->offset;
    // The target may not exist yet, so references go to the list that Build works off at the end.
    if (type.kind == Kind::Reference || (type.kind == Kind::List && type.element().kind == Kind::Reference)) {
      references.push_back({&component, field, std::string(text), LineOf(node)});
      return;
    }
    if (type.kind == Kind::Asset) {
      SetAsset(type, value, node, text);
      return;
    }
    if (type.kind == Kind::List && type.element().kind == Kind::Asset) {
      // One asset for each piece between commas. An empty piece keeps its place in the list, and
      // SetAsset leaves it as it is.
      const std::vector<std::string_view> pieces = Split(text, ",");
      type.resize(value, pieces.size());
      for (size_t i = 0; i < pieces.size(); ++i) SetAsset(type.element(), type.item(value, i), node, Trim(pieces[i]));
      return;
    }
    if (type.kind == Kind::Enum) {
      // The place of the name becomes the number: "right" of "Align" is 5. A text that is no known
      // name goes on to FromText below.
      if (const auto names = EnumNames().find(type.name); names != EnumNames().end()) {
        const auto found = std::find(names->second.begin(), names->second.end(), text);
        if (found != names->second.end()) {
          FromText(type, value, std::to_string(found - names->second.begin()));
          return;
        }
      }
    }
    // "\n" is a line break, as attributes can't hold one.
    if (!FromText(type, value,
                  type.kind == Kind::Text ? std::string_view(Replace(std::string(text), "\\n", "\n")) : text))
      Fault(node, "{}=\"{}\" can't be read", name, text);
  }

  void SetAsset(const Type& type, void* value, const pugi::xml_node& node, std::string_view name) {
    if (name.empty()) return;
    // The name of the element type is the one its parser was registered under. If nothing is
    // found, the mistake is noted and the field is set to null.
    std::shared_ptr<void> asset = bundle ? bundle->LoadAny(type.element().name, name) : nullptr;
    if (!asset) Fault(node, "no {} \"{}\"", type.element().name, name);
    type.setAsset(value, std::move(asset));
  }

  // Paths from the node that names them, or "/..." from the root; several, between commas, for a list.
  void Resolve(SceneObject& root, Component* component, const Field& field, const std::string& paths, int line) {
    // "/Panel/Title" starts at the root, "." is the component's own node, and other paths start
    // from that node.
    const Type& type = field.type();
    void* value = reinterpret_cast<char*>(component) + field.offset;
    const std::vector<std::string_view> pieces = Split(paths, ",");
    const bool list = type.kind == Kind::List;
    if (list) type.resize(value, pieces.size());
    // A single reference takes the text as it stands, neither split nor trimmed. In a list, a path
    // that leads nowhere still keeps its item, so the others stay in their places.
    for (size_t i = 0; i < (list ? pieces.size() : 1); ++i) {
      const std::string_view path = list ? Trim(pieces[i]) : std::string_view(paths);
      const Ref<SceneObject> target = path.starts_with("/") ? root.Find(path.substr(1))
                                      : path == "."         ? component->Object()
                                                            : component->Object().Find(path);
      const Type& reference = list ? type.element() : type;
      if (!target || !PointTo(reference, list ? type.item(value, i) : value, *target))
        FaultAt(line, Format("{}=\"{}\" leads to no {}", field.name, path, reference.name));
    }
  }

  // Points a reference at the object, or at its component of the wanted class.
  static bool PointTo(const Type& type, void* value, SceneObject& object) {
    // point() refuses what is not of the wanted class, so the object itself is tried first and
    // then its components in order.
    if (type.point(value, &object)) return true;
    for (Component* component : object.Components())
      if (type.point(value, component)) return true;
    // Some classes come to a node when they are first asked for.
    if (const ComponentType* wanted = FindComponentType(type.element().name); wanted && wanted->addedWhenBound)
      return type.point(value, object.AddComponent(*wanted));
    return false;
  }

  void Bind(SceneObject& object, const pugi::xml_node& node, const View* view, std::string_view member) {
    if (!view) {
      Fault(node, "bind=\"{}\" stands in no view", member);
      return;
    }
    // "cards[]" adds to the list "cards"; each node bound so becomes one more item, in the order
    // of the text.
    const bool list = member.ends_with("[]");
    if (list) member.remove_suffix(2);
    // Looked up after the brackets are cut off, as the view's field has the plain name.
    const Field* field = view->type->Find(member);
    if (!field) {
      Fault(node, "{} has no member \"{}\"", view->name, member);
      return;
    }
    const Type& type = field->type();
    void* value = reinterpret_cast<char*>(view->component) + field->offset;
    const Type* reference = &type;
    if (list && type.kind != Kind::List) {
      Fault(node, "\"{}\" is no list", member);
      return;
    }
    if (list) {
      // The list grows by one and the new last item is what gets pointed at the object.
      const size_t count = type.count(value);
      type.resize(value, count + 1);
      value = type.item(value, count);
      reference = &type.element();
    }
    // This only reports: the later node still takes the place of the earlier one.
    if (reference->kind == Kind::Reference && reference->target(value)) Fault(node, "\"{}\" is bound twice", member);
    if (reference->kind != Kind::Reference || !PointTo(*reference, value, object))
      Fault(node, "\"{}\" is no {}", member, reference->name);
  }

  // Expects each single reference of the view to lead somewhere, unless its type names it as
  // optional. Lists are not looked at, so an empty one passes.
  void CheckView(const View& view) {
    for (const Field& field : view.type->fields) {
      const Type& type = field.type();
      if (type.kind != Kind::Reference || type.target(reinterpret_cast<char*>(view.component) + field.offset)) continue;
      if (!Names(view.component->Type().optionalFields, field.name))
        FaultAt(view.line, Format("{}: nothing is bound to \"{}\"", view.name, field.name));
    }
  }

  // Rows go into "Viewport/Content".
  SceneObject* MakeScroll(SceneObject& object, const pugi::xml_node&) {
    const Ref<SceneObject> viewport = SceneObject::Make("Viewport", object);
    viewport->SetLayer(interfaceLayer);
    viewport->Add<Rect>()->SetAnchors({0, 0}, {1, 1});
    viewport->GetRect()->Fill();
    viewport->Add<Mask>();
    const Ref<SceneObject> content = SceneObject::Make("Content", viewport);
    content->SetLayer(interfaceLayer);
    const Ref<Rect> rect = content->Add<Rect>();
    // Hangs from the upper edge over the full width, with the pivot in the upper left corner, so
    // that it grows downwards. The offsets -100 and 0 give it a height of 100 to begin with.
    rect->SetAnchors({0, 1}, {1, 1});
    rect->SetPivot({0, 1});
    rect->SetOffsetMin({0, -100});
    rect->SetOffsetMax({0, 0});
    const Ref<ScrollView> scroll = object.Get<ScrollView>();
    scroll->viewport = viewport->GetRect();
    scroll->content = rect;
    // Only <list> has this component; a plain <scroll> skips it.
    if (const Ref<RecycledList> list = object.Get<RecycledList>()) list->scroll = scroll;
    return content.Get();
  }

  // Its rim swings in and out by this part of the radius, as that of ink which fell from high.
  static void Splash(Mesh& mesh, float far) {
    for (Vec3& point : mesh.positions) {
      // The angle around the upright axis. It is multiplied by whole numbers below, so the wave
      // closes after a full turn and leaves no seam.
      const float angle = std::atan2(point.x, point.z);
      const float swing =
          0.5f * std::sin(3 * angle + 0.7f) + 0.3f * std::sin(5 * angle + 2) + 0.4f * std::sin(8 * angle);
      // x and z get the same factor, so a point moves along its own radius. The three waves add up
      // to at most 1.2: with `far` at 0.1 the rim moves by no more than 12 percent.
      point = {point.x * (1 + far * swing), point.y, point.z * (1 + far * swing)};
    }
  }

  // From afar fewer segments look the same.
  template <class Make>
  static std::shared_ptr<Mesh> Round(float radius, int segments, Make make) {
    const std::shared_ptr<Mesh> mesh = make(segments);
    // Runs long after the builder is gone, so it must hold copies of what it needs and no
    // references.
    mesh->coarse = [=](float metres) {
      constexpr float Fewest = 5;
      // The angle at which a straight edge strays from the circle by `metres`. With radius 0.5 and
      // 0.05 metres it is 2 * acos(0.9), about 0.9, which makes 7 segments. The upper limit of the
      // clamp keeps the angle above zero, as it is divided by below.
      const float each = 2 * std::acos(std::clamp(1 - metres / radius, 0.0f, 0.9999f));
      // At least 5, but not more than the full mesh has.
      return make(std::min(segments, Truncate(std::max(Fewest, std::ceil(2 * Pi / each)))));
    };
    return mesh;
  }

  static std::shared_ptr<Mesh> Box(Vec3 size, float rounding) {
    const std::shared_ptr<Mesh> mesh = Mesh::Box(size, rounding);
    if (rounding > 0)
      mesh->coarse = [=](float metres) {
        // How large the tolerated error is against the rounding. With a rounding of 0.1, 0.02
        // metres give 0.2, which keeps the rounding but passes 1 instead of 3; 0.05 metres give
        // 0.5 and square edges.
        const float share = metres / rounding;
        return Mesh::Box(size, share > 0.4f ? 0 : rounding, share > 0.1f ? 1 : 3);
      };
    return mesh;
  }

  void MakeShape(SceneObject& object, const pugi::xml_node& node, const Element& element) {
    const auto value = [&](const char* name) { return Value(node, element, name); };
    const auto number = [&](const char* name, auto otherwise) { return Read(node, name, value(name), otherwise); };
    const Vec3 size = number("size", Vec3(1));
    const float radius = number("radius", 0.5f), height = number("height", 1.0f);
    // 0 means not given; the shapes below then put in their own number.
    const int segments = number("segments", 0);
    const std::string_view shape = value("shape");
    MeshVisual& visual = *object.Get<MeshVisual>();
    if (shape == "box")
      visual.mesh = Box(size, number("rounding", 0.0f));
    else if (shape == "sphere")
      visual.mesh = Round(radius, segments ? segments : 16, [=](int count) { return Mesh::Sphere(radius, count); });
    else if (shape == "capsule")
      visual.mesh =
          Round(radius, segments ? segments : 12, [=](int count) { return Mesh::Capsule(radius, height, count); });
    else if (shape == "cylinder") {
      // Without `top` both ends are equally wide. The wider end decides how many segments are
      // needed from afar.
      const float top = number("top", radius);
      visual.mesh = Round(std::max(radius, top), segments ? segments : 16,
                          [=](int count) { return Mesh::Cylinder(radius, top, height, count); });
    } else if (shape == "roof")
      visual.mesh = Mesh::Tapered(size, {{0, 0.5f}, {1, 0.5f}});
    else if (shape == "ramp")
      visual.mesh = Mesh::Tapered(size, {{1, 0}, {1, 1}});
    else if (shape == "tapered") {
      // `top` is the share of the base that the upper face covers, kept in the middle: 0.5, 0.5
      // runs from 0.25 to 0.75, and 0 ends in a point.
      const Vec2 half = number("top", Vec2(0)) * 0.5f;
      visual.mesh = Mesh::Tapered(size, {0.5f - half, 0.5f + half});
    } else if (shape == "turned") {
      std::vector<Vec2> outline;
      // Blanks part the points from each other, so something else has to stand between the two
      // numbers of a point.
      for (const std::string_view pair : Split(value("outline"), " "))
        if (!pair.empty()) outline.push_back(Read(node, "outline", pair, Vec2(0)));
      // x is the distance from the axis, so the largest one serves as the radius.
      float widest = 0;
      for (const Vec2& point : outline) widest = std::max(widest, point.x);
      const float far = number("splashed", 0.0f);
      visual.mesh = Round(widest, segments ? segments : 20, [=](int count) {
        const std::shared_ptr<Mesh> made = Mesh::Turned(outline, count);
        // The wave is applied inside the maker, so coarser meshes get it too and keep the same
        // outline.
        if (far > 0) Splash(*made, far);
        return made;
      });
    } else if (shape == "plane")
      visual.mesh = Mesh::Plane({size.x, size.z}, std::max(1, number("cells", 1)));
    else if (!shape.empty())
      Fault(node, "unknown shape \"{}\"", shape);
    const auto colour = value("colour"), shader = value("shader");
    // With neither given, the component keeps the material it has.
    if (colour.empty() && shader.empty()) return;
    // Equal looks share a material, so that they are drawn together.
    std::shared_ptr<Material>& material = materials[Format("{} {}", colour, shader)];
    // The key is the text as written, so the same colour in two spellings makes two materials.
    if (!material) {
      material = std::make_shared<Material>();
      if (!shader.empty()) material->shader = shader;
      material->Set("_Color", number("colour", Colour()));
    }
    visual.SetMaterial(material);
  }

  // This and `source` belong to the caller of Parse, so the builder must not outlive that call.
  const std::string& file;
  std::string_view source;
  Bundle* bundle;
  std::vector<TemplateFault>* faults;
  std::deque<View> views;
  std::vector<Reference> references;
  std::map<std::string, std::shared_ptr<Material>> materials;
  pugi::xml_document ownParts;
  bool ownPartsRead = false, inPart = false;
  int depth = 0, partLine = 0;

  // No window and no map comes near these.
  static constexpr int deepest = 200, mostNodes = 200'000;
  // Goes down again by itself at each of the early returns in AddChild.
  struct Inside {
    explicit Inside(Builder& builder) : builder(builder) { ++builder.nesting, ++builder.nodes; }
    ~Inside() { --builder.nesting; }
    Builder& builder;
  };
  int nesting = 0, nodes = 0;
  bool tooLarge = false;
};

// The bundle is passed on, so that names in the template are looked up there first. With no list
// for the faults they go to the log, under the path of the bundle and the entry.
const AssetParser<SceneObject> templateParser([](const Bytes& bytes, const std::string& name, Bundle& bundle) {
  const std::string_view text(reinterpret_cast<const char*>(bytes.data()), bytes.size());
  return std::static_pointer_cast<void>(Templates::Parse(text, bundle.File() + "/" + name, &bundle));
});

// Drawings are made twice as large as their units, so that they stay sharp on large screens.
constexpr float drawingScale = 2;

bool IsDrawing(const std::string& name) { return name.ends_with(".svg"); }

// Uses nothing but the bytes and the name, as it also runs on the thread that reads the bundle.
const AssetParser<Texture> textureParser([](const Bytes& bytes, const std::string& name, Bundle&) {
  auto texture = IsDrawing(name) ? Texture::DecodeDrawing(bytes, drawingScale) : Texture::Decode(bytes);
  if (texture) texture->name = name.substr(0, name.rfind('.'));
  return std::static_pointer_cast<void>(texture);
});

// Only drawings are made in advance; pictures of other kinds are decoded when first asked for. The
// ending is compared exactly, in lower case.
const MadeAhead drawings(".svg", "Texture");

const AssetParser<Sprite> spriteParser([](const Bytes& bytes, const std::string& name, Bundle& bundle) {
  // Loads the same entry under another type. The key holds the type as well, so this doesn't count
  // as an asset that needs itself, and the texture is shared with those who load it directly.
  const std::shared_ptr<Texture> texture = bundle.Load<Texture>(name);
  if (!texture) return std::shared_ptr<void>();
  const std::shared_ptr<Sprite> sprite = Sprite::Of(texture);
  if (IsDrawing(name)) {
    // Takes back the factor by which the texture was enlarged, so that the sprite measures the
    // same as the drawing.
    sprite->size /= drawingScale;
    // What a stretched panel keeps is written into the drawing: data-border="12" or four numbers.
    const std::string_view text(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    constexpr std::string_view mark = "data-border=\"";
    if (const size_t start = text.find(mark); start != std::string_view::npos) {
      // Cuts out what stands between the quotes: data-border="12" gives "12". Without the mark the
      // border stays as the sprite came.
      const size_t from = start + mark.size();
      FromText(TypeOf<Vec4>(), &sprite->border, text.substr(from, text.find('"', from) - from));
    }
  }
  return std::static_pointer_cast<void>(sprite);
});

}  // namespace

// Replaces a list that is already there. The names must come in the order of the enum's numbers,
// and the text of `type` must live as long as the program.
void AddEnumNames(std::string_view type, std::vector<std::string> names) { EnumNames()[type] = std::move(names); }

std::shared_ptr<SceneObject> Templates::Parse(std::string_view xml, const std::string& file, Bundle* bundle,
                                              std::vector<TemplateFault>* faults) {
  pugi::xml_document document;
  // pugixml works on its own copy, so `xml` stays unchanged and the builder can count lines in it.
  const pugi::xml_parse_result parsed = document.load_buffer(xml.data(), xml.size());
  if (!parsed || !document.document_element()) {
    // Kept within the text, so that the count below can't run past its end.
    const auto end = static_cast<std::ptrdiff_t>(std::min(static_cast<size_t>(parsed.offset), xml.size()));
    const int line = 1 + static_cast<int>(std::count(xml.begin(), xml.begin() + end, '\n'));
    if (faults)
      faults->push_back({file, line, parsed.description()});
    else
      LogWarning("{}:{}: {}", file, line, std::string_view(parsed.description()));
    return nullptr;
  }
  // Without a bundle of its own a template takes its assets and parts from the built-in one, which
  // may be null too; the builder tests for that.
  return Builder(file, xml, bundle ? bundle : BuiltIn::Open(), faults).Build(document.document_element());
}
