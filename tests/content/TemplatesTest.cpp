/*
 * Parses the templates of the content folder and reports each fault with its file and line.
 * Drawings from the same folder are decoded and have to leave a visible mark. The other tests hand
 * short texts to Templates::Parse without a bundle and compare the first fault told, or look at
 * the objects that were made. These texts bind their nodes to CheckView, which is registered by
 * name before the tests run.
 */
#include "core/BundleStore.h"
#include "engine/assets/bundle.h"
#include "engine/assets/files.h"
#include "engine/assets/templates.h"
#include "engine/render/texture.h"
#include "engine/ui/widgets.h"
#include "places.h"
#include "tests/Fixture.h"
#include "ui/DialogKeys.h"

namespace {

// Every template of the game: what it names exists, and every view gets what it needs.
class TemplatesTest : public ClientTest {};

TEST_F(TemplatesTest, AllAreWhole) {
  const std::string content = std::string(SOURCE_FOLDER) + "/content/";
  // Nothing reads this pointer; holding it keeps the bundle open while the templates are parsed.
  const auto atlas = BundleStore::Open("Resource/atlas_t");
  int checked = 0;
  for (const std::string& file : Files::List(content, true)) {
    if (!file.ends_with(".xml") || file.ends_with("/style.xml") || file.ends_with("/parts.xml")) continue;
    // The bundle that the template is packed into knows its pictures.
    const std::vector<std::string_view> steps = Split(file, "/");
    std::shared_ptr<Bundle> bundle;
    std::vector<std::shared_ptr<Bundle>> used;
    std::string path;
    for (size_t i = 0; i + 1 < steps.size() && !bundle; ++i) {
      // The path grows by one folder until a shipped bundle of that name is found. For "a/b/c.xml"
      // the names tried are "a", "a.rs", "a/b" and "a/b.rs". Where both endings exist in one step,
      // ".rs" wins. The file's own name is never tried.
      path += (i ? "/" : "") + std::string(steps[i]);
      for (const char* ending : {"", ".rs"})
        if (std::filesystem::is_regular_file(BundleStore::ShippedFileOf(path + ending)))
          bundle = BundleStore::Open(path + ending);
    }
    // Names further bundles, divided by white space, that have to be open while the template is
    // parsed. A folder without this list needs none and reads as empty.
    std::istringstream uses(Files::ReadText(content + path + "/uses.txt").value_or(""));
    for (std::string name; uses >> name;) used.push_back(BundleStore::Open("Resource/" + name));
    std::vector<TemplateFault> faults;
    const std::string text = Files::ReadText(content + file).value();
    const auto holds = [&text](std::string_view mark) { return Contains(text, mark); };
    // Files with one of these marks are neither parsed here nor counted.
    if (holds("<controller") || holds("<override") || holds("<clip") || holds("<tree") || holds("<parts")) continue;
    // Faults are collected in the list, so one run tells of those in all files. The result may be
    // null, which the check for "Back" allows for.
    const std::shared_ptr<SceneObject> made = Templates::Parse(text, file, bundle.get(), &faults);
    for (const TemplateFault& fault : faults)
      ADD_FAILURE() << "content/" << fault.file << ":" << fault.line << ": " << fault.text;
    if (const Ref<SceneObject> back = made ? made->Find("Back") : nullptr; back && back->Get<Button>())
      EXPECT_TRUE(made->Get<DialogKeys>()) << file << ": Esc would end the game instead of leading back";
    ++checked;
  }
  // Keeps the test from passing when the folder is wrong and hardly a file was found.
  EXPECT_GT(checked, 10);
}

// The reader of drawings leaves out what it doesn't understand, without a word.
TEST_F(TemplatesTest, EachDrawingShowsSomething) {
  const std::string content = std::string(SOURCE_FOLDER) + "/content/";
  for (const std::string& file : Files::List(content, true)) {
    if (!file.ends_with(".svg")) continue;
    const auto drawing = Texture::DecodeDrawing(Files::Read(content + file).value(), 0.5f);
    ASSERT_TRUE(drawing) << file;
    // The highest opacity of all pixels. A single pixel above a quarter is enough, while a drawing
    // of which nothing was understood stays at 0.
    float most = 0;
    for (int y = 0; y < drawing->Height(); ++y)
      for (int x = 0; x < drawing->Width(); ++x) most = std::max(most, drawing->Pixel(x, y).a);
    EXPECT_GT(most, 0.25f) << file;
  }
}

// The fault is written as line, colon and text, and is empty where none is expected.
struct Case {
  const char* xml;
  const char* fault;
};

// Has one field of each sort that a binding can meet: needed, optional and a list. The first
// sample binds only mNeeded and is without fault, so an empty list is allowed.
class CheckView : public Component {
 public:
  Ref<SceneObject> mNeeded, mOptional;
  std::vector<Ref<SceneObject>> mRows;
  static constexpr std::string_view OptionalFields = " mOptional ";
  FIELDS(mNeeded, mOptional, mRows)
};
const RegisterComponent<CheckView> registered;

TEST_F(TemplatesTest, FaultsAreToldWithTheirLine) {
  const Case cases[] = {
      {"<window view=\"CheckView\">\n  <node bind=\"mNeeded\"/>\n</window>", ""},
      {"<window view=\"CheckView\">\n  <node/>\n</window>", "1: CheckView: nothing is bound to \"mNeeded\""},
      {"<window view=\"CheckView\">\n  <node bind=\"mNeeded\"/>\n  <node bind=\"mOther\"/></window>",
       "3: CheckView has no member \"mOther\""},
      {"<window>\n  <image sprite=\"nothing_like_it\"/></window>", "2: no Sprite \"nothing_like_it\""},
      {"<window view=\"CheckView\">\n<node bind=\"mNeeded\"/>\n<node bind=\"mNeeded\"/></window>",
       "3: \"mNeeded\" is bound twice"},
      {"<window view=\"CheckView\">\n<node bind=\"mNeeded[]\"/></window>", "2: \"mNeeded\" is no list"},
      {"<window>\n  <text>水</text></window>", "2: \"水\" belongs into an attribute"},
      {"<window>\n  <repeat count=\"many\"/></window>", "2: count=\"many\" can't be read"},
      {"<window>\n  <wrong/></window>", "2: unknown element <wrong>"},
      {"<window>\n\n  <text size=\"large\"/></window>", "3: size=\"large\" can't be read"},
      {"<window><use part=\"Nothing\"/></window>", "1: unknown part \"Nothing\""},
      {"<window>", "1: Start-end tags mismatch"},
  };
  for (const Case& sample : cases) {
    std::vector<TemplateFault> faults;
    Templates::Parse(sample.xml, "test", nullptr, &faults);
    // Only the first fault counts; a sample may cause more.
    const std::string told = faults.empty() ? "" : Format("{}: {}", faults[0].line, faults[0].text);
    EXPECT_EQ(told, sample.fault) << sample.xml;
  }
  TakeLog();
}

// The rows are numbered from 0, so "Row2" is the third and lies at 2 * -28 = -56.
TEST_F(TemplatesTest, PartsAndRowsRepeat) {
  std::vector<TemplateFault> faults;
  const auto made = Templates::Parse(R"(<window view="CheckView"><node bind="mNeeded"/>
    <repeat count="3" dy="-28"><node name="Row" bind="mRows[]"/></repeat></window>)",
                                     "test", nullptr, &faults);
  EXPECT_TRUE(faults.empty());
  // The view in the copy has to refer to the nodes of the copy, not to those it was copied from;
  // mRows[2] is compared with the copy's own "Row2" for this.
  const Ref<SceneObject> copy = SceneObject::Copy(*made);
  ASSERT_EQ(copy->Get<CheckView>()->mRows.size(), 3u);
  EXPECT_EQ(copy->Get<CheckView>()->mRows[2], copy->Find("Row2"));
  EXPECT_EQ(copy->Find("Row2")->LocalPosition().y, -56);
}

}  // namespace
