#include "fight/paint/PaintText.h"

#include "core/Debuger.h"
#include "core/Settings.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/net/web.h"
#include "fight/paint/PaintColorController.h"

namespace {

constexpr const char* ObjectName = "roomdata/1.txt";
constexpr char Bare = 'z';

// In the order of their letters, from "a" on.
std::vector<QxColor> Letters() {
  std::vector<QxColor> colours;
  const FightStyle style = GameCache::RoomInfo->MFightStyle();
  if (style == FightStyle::大逃杀)
    for (int team = 0; team < TeamColours::DtsTeams; ++team) colours.push_back(TeamColours::GetDTSQxColor(team));
  else if (style == FightStyle::大乱斗 || GameCache::RoomInfo->IsDaLuanDouMode())
    for (int seat = 1; seat <= TeamColours::BrawlSeats; ++seat) colours.push_back(TeamColours::GetDLDQxColor(seat));
  else
    colours = {{255, 0, 0, 255}, {0, 255, 0, 255}, {0, 0, 255, 255}};
  return colours;
}

char LetterOf(const QxColor& ink, const std::vector<QxColor>& letters) {
  const auto letter = std::find(letters.begin(), letters.end(), ink);
  return letter == letters.end() ? Bare : static_cast<char>('a' + (letter - letters.begin()));
}

TextureController* Floor() {
  const Ref<PaintColorController> paint = PaintColorController::Instance;
  return paint && !paint->Pictures().empty() ? paint->Pictures()[0] : nullptr;
}

}  // namespace

std::string PaintText::store(Settings::ObjectStore);

std::optional<std::string> PaintText::Write(const TextureController& picture) {
  const std::vector<QxColor> letters = Letters(), pixels = picture.GetAllPiexl();
  std::string text;
  for (size_t begin = 0, end = 0; begin < pixels.size(); begin = end) {
    while (end < pixels.size() && pixels[end] == pixels[begin]) ++end;
    const char letter = LetterOf(pixels[begin], letters);
    if (letter == Bare && !pixels[begin].isNonColor()) {
      LogError("no letter for the ink {}", pixels[begin].ToString());
      return {};
    }
    text += letter;
    if (end - begin > 1) text += std::to_string(end - begin);
  }
  return text;
}

void PaintText::Read(std::string_view text, TextureController& picture) {
  const std::vector<QxColor> letters = Letters();
  const int size = picture.GetWidth() * picture.GetHeight();
  int pixel = 0;
  Debuger::Log("----解析----{}", text);
  for (size_t i = 0; i < text.size() && pixel < size;) {
    const char letter = text[i++];
    if (letter < 'a' || letter > 'z') continue;
    const size_t digits = std::min(text.find_first_not_of("0123456789", i), text.size()) - i;
    const int end = pixel + std::clamp(ToInt(text.substr(i, digits)), 1, size - pixel);
    i += digits;
    const auto ink = static_cast<size_t>(letter - 'a');
    for (; ink < letters.size() && pixel < end; ++pixel)
      picture.SetPiexlWithBeginIndexAfterReconnect(pixel, letters[ink]);
    pixel = end;
  }
  Debuger::Log("----解析结束----");
  picture.ApplyTex();
}

std::string PaintText::Sample(int step) {
  const std::vector<QxColor> letters = Letters();
  std::string text;
  for (const TextureController* const picture : PaintColorController::Instance->Pictures())
    for (int y = 0; y < picture->GetHeight(); y += step)
      for (int x = 0; x < picture->GetWidth(); x += step) text += LetterOf(picture->GetPiexl(x, y), letters);
  return text;
}

void PaintText::UploadTxtToCloud() {
  Debuger::Log("----分析上传开始----");
  const TextureController* const floor = Floor();
  const std::optional<std::string> text = floor ? Write(*floor) : std::nullopt;
  if (!text) return;
  Debuger::Log("{}", *text);
  WebRequest::Put(store + ObjectName, Bytes(text->begin(), text->end()))
      .Then(*PaintColorController::Instance, [](const WebRequest& request) {
        LogInfo("{}", request.Ok() ? "Upload complete!" : Format("{} {}", request.Status(), request.Error()));
      });
}

void PaintText::Download_FromCloud() {
  if (!Floor()) return;
  WebRequest::Get(store + ObjectName, {.limit = 8 << 20})
      .Then(*PaintColorController::Instance, [](const WebRequest& request) {
        if (!request.Ok()) return LogInfo("{} {}", request.Status(), request.Error());
        Debuger::Log("Upload complete!");
        if (TextureController* const floor = Floor()) Read(request.Text(), *floor);
      });
}
