/*
 * Shows chat text with small pictures in it. Say swaps each picture code for one wide blank and
 * notes its number, sets the text, then asks the label where those blanks came to lie and puts the
 * pictures there. Numbers and places are matched by their order alone, so wide blanks in the
 * incoming text are replaced first.
 */
#include "ui/ChatText.h"

#include "engine/ui/widgets.h"
#include "ui/AssetBundleLoaderMgr.h"

static const RegisterComponent<ChatText> registered;

namespace {

// A character as wide as a picture keeps its place; players' own ones become blanks.
constexpr char32_t Place = U'\u3000';
constexpr std::string_view PlaceText = "\u3000", PlaceTag = "<size=26>\u3000</size>";

// "#7" to "#24", also "#07": the number of a picture. `length` is that of the code.
std::optional<int> PictureAt(std::string_view text, size_t& length) {
  const auto digit = [&](size_t i) { return i < text.size() && text[i] >= '0' && text[i] <= '9' ? text[i] - '0' : -1; };
  if (text.empty() || text[0] != '#' || digit(1) < 0) return {};
  const int first = digit(1), second = digit(2);
  // A second digit counts only up to 24: "#24" is picture 24, but "#25" is picture 2 followed by
  // the text "5". "#07" gives 7 and takes up three characters.
  const bool two = second >= 0 && (first < 2 || (first == 2 && second <= 4));
  length = two ? 3 : 2;
  return two ? first * 10 + second : first;
}

}  // namespace

std::string ChatText::Short(std::string_view text, size_t most) {
  std::u32string letters = ToCodepoints(text);
  // Counted in letters, not bytes. With `most` 9, ten letters become the first eight and "…".
  // `most` must be at least 1.
  if (letters.size() > most) letters.replace(most - 1, std::u32string::npos, U"…");
  return FromCodepoints(letters);
}

void ChatText::Say(std::string_view text) {
  const std::string source = Replace(std::string(text), PlaceText, "  ");
  std::string shown;
  std::vector<int> numbers;
  for (size_t i = 0, length = 0; i < source.size(); i += length) {
    length = 1;
    const std::string_view rest = std::string_view(source).substr(i);
    // A colour tag is copied whole; otherwise "<color=#12ab00>" would yield picture 12 and a
    // broken tag.
    if (const size_t end = rest.find('>'); rest.starts_with("<color=#") && end != std::string_view::npos) {
      length = end + 1;  // its number is no picture
    } else if (const auto number = PictureAt(rest, length)) {
      numbers.push_back(*number);
      shown += PlaceTag;
      continue;
    }
    shown.append(source, i, length);
  }

  const Ref<Text> label = Get<Text>();
  label->Set(shown);
  Object().GetRect()->SetHeight(label->Measure().y);

  // All pictures hang below one node, so those of the previous text go with it.
  if (pictures) pictures->DestroyNow();
  pictures = SceneObject::Make("Pictures", Object());
  pictures->SetLayer(Object().Layer());
  pictures->Add<Rect>();
  pictures->SetLocalPosition(Vec3(0));
  const std::vector<Vec2> places = label->PlacesOf(Place);
  for (size_t i = 0; i < std::min(numbers.size(), places.size()); ++i)
    AssetBundleLoaderMgr::Instance->LoadUIAssetBundle(
        *pictures, Format("exp{}", numbers[i]),
        [parent = pictures, place = places[i]](std::shared_ptr<SceneObject> made) {
          SceneObject::Copy(*made, parent)->SetLocalPosition(Vec3(place, 0));
        });
}
