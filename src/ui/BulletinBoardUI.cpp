/*
 * Lays out notices as rows from top to bottom. Show hands the raw strings to the window, OnStarted
 * loads the row template, and LayOut splits each string into text and picture, copies the template
 * and stacks the copies. LayOut is a routine that pauses while a picture downloads, so the rows
 * below wait for it, while those above can be seen already.
 */
#include "ui/BulletinBoardUI.h"

#include "core/Debuger.h"
#include "engine/assets/files.h"
#include "engine/net/web.h"
#include "engine/ui/widgets.h"
#include "ui/AssetBundleLoaderMgr.h"

namespace {

constexpr float entryWidth = 575, lineHeight = 25;
constexpr int64_t pictureLimit = 8 << 20;
constexpr size_t MostEntries = 30;
constexpr int64_t MostPixels = 16 << 20;  // of all pictures on the board

struct Entry {
  std::string text, picture;
};

Entry Read(std::string_view item) {
  const std::vector<std::string_view> parts = Split(item, "&");
  // "1#Hello&2#a.png" gives the text "Hello" and the picture "a.png". "2#a.png" alone is a picture
  // without text, and a lone part without "2#" is all text.
  const bool pictureOnly = parts.size() == 1 && !Contains(parts[0], "1#") && Contains(parts[0], "2#");
  Entry entry;
  if (!pictureOnly) entry.text = Replace(Replace(std::string(parts[0]), "1#", ""), "\\n", "\n");
  if (pictureOnly || parts.size() > 1) entry.picture = Replace(std::string(parts[pictureOnly ? 0 : 1]), "2#", "");
  // The name becomes a file's name.
  if (Contains(entry.picture, "/") || !Files::IsSafeRelative(entry.picture)) entry.picture.clear();
  return entry;
}

// Null both for a missing file and for one that doesn't decode, so a broken copy is downloaded
// again and overwritten.
std::shared_ptr<Texture> ReadPicture(const std::string& file) {
  const auto bytes = Files::Read(file);
  return bytes ? Texture::Decode(*bytes) : nullptr;
}

}  // namespace

void BulletinBoardUI::Show(const std::vector<std::string>& BulletinItem) {
  Open("bulletinboardui", [=](BulletinBoardUI& board) {
    // With the lobby open the board closes before it has any entries. While the hook isn't set, it
    // stays.
    if (isLobbyOpen && isLobbyOpen()) return board.Close();
    board.BulletinItems = BulletinItem;
  });
}

void BulletinBoardUI::OnStarted() {
  const Ref<UIWrapper> root = (*Window())["Root"];
  (*root)["Btn"]->BindClick([root] { root->Hide(); });
  AssetBundleLoaderMgr::Instance->LoadUIAssetBundle(
      *this, "bulletinitem", [this](const std::shared_ptr<SceneObject>& source) { Run(LayOut(source)); });
}

Routine BulletinBoardUI::LayOut(std::shared_ptr<SceneObject> source) {
  const Ref<ScrollView> scroll = Object().GetBelow<ScrollView>();
  std::vector<Entry> entries;
  for (const std::string& item : BulletinItems)
    if (entries.size() < MostEntries) entries.push_back(Read(item));
  float height = 0;
  int64_t pixels = 0;
  for (const Entry& entry : entries) {
    const Ref<SceneObject> node = SceneObject::Copy(*source, scroll->content->Object());
    const Ref<Text> text = node->Find("Msg")->Get<Text>();
    const Ref<RawImage> icon = node->Find("Icon")->Get<RawImage>();
    text->Set(entry.text);
    // Measured after the text was set. An empty text takes no room at all; any other gets at least
    // one line, so a measured height of 40 becomes 44 and one of 15 becomes 25.
    const float textHeight = entry.text.empty() ? 0 : std::max(lineHeight, text->Measure().y + 4);

    std::shared_ptr<Texture> picture;
    // The sum is checked before a picture is added, so the last one may go beyond the limit.
    // Entries after that still show their text.
    if (!entry.picture.empty() && pixels < MostPixels) {
      const std::string file = pictureFolder + "/" + entry.picture;
      picture = ReadPicture(file);
      if (!picture) {
        WebRequest::Options options;
        options.limit = pictureLimit;
        const WebRequest request = WebRequest::Get(pictureUrl + entry.picture, options);
        while (!request.Done()) co_await NextFrame();
        // Only what is a picture is kept.
        if (request.Ok()) picture = Texture::Decode(request.Body());
        if (picture) Files::Write(file, std::span<const uint8_t>(request.Body()));
        if (!picture) Debuger::Log("没有公告图片：{}", entry.picture);
      }
    }
    if (picture) pixels += int64_t{picture->Width()} * picture->Height();
    // As it was drawn, or as wide as the board.
    Vec2 size = picture ? Vec2(picture->Width(), picture->Height()) : Vec2(0);
    // Both sides shrink by the same factor: 1150 x 400 becomes 575 x 200.
    if (size.x > entryWidth) size *= entryWidth / size.x;
    icon->Object().SetActive(picture != nullptr);
    icon->SetTexture(picture);
    icon->Object().GetRect()->SetSizeDelta(size);
    text->Object().GetRect()->SetSizeDelta({entryWidth, textHeight});
    node->GetRect()->SetSizeDelta({entryWidth, textHeight + size.y});
    // Offsets count from the middle of the row. With a text of 50 and a picture of 200, the row is
    // 250 high: the text's middle lies at +100 and the picture's at -25, so they touch without
    // overlapping.
    text->Object().SetLocalPosition({0, size.y * 0.5f, 0});
    icon->Object().SetLocalPosition({0, -textHeight * 0.5f, 0});
    // The content grows downwards, hence the minus. A first row of 250 has its middle at -125, and
    // the next one starts at -250.
    node->GetRect()->SetAnchoredPosition({entryWidth * 0.5f, -height - (textHeight + size.y) * 0.5f});
    height += textHeight + size.y;
    scroll->content->SetHeight(height);
  }
}
