#include "fight/paint/PaintText.h"

#include "core/Debuger.h"
#include "core/Settings.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/net/web.h"
#include "fight/paint/PaintColorController.h"

namespace {

constexpr const char *Folder = "roomdata/", *ObjectName = "1.txt";
constexpr char Bare = 'z';

char LetterOf(const QxColor& ink, const std::vector<QxColor>& letters) {
  const auto letter = std::find(letters.begin(), letters.end(), ink);
  return letter == letters.end() ? Bare : static_cast<char>('a' + (letter - letters.begin()));
}

}  // namespace

std::string PaintText::store(Settings::ObjectStore);

std::string PaintText::Sample(int step) {
  const std::vector<QxColor> letters = PaintColorController::ByFightGetQxColorDic();
  std::string text;
  for (const TextureController* const picture : PaintColorController::Instance->Pictures())
    for (int y = 0; y < picture->GetHeight(); y += step)
      for (int x = 0; x < picture->GetWidth(); x += step) text += LetterOf(picture->GetPiexl(x, y), letters);
  return text;
}

std::vector<QxColor> PaintColorController::ByFightGetQxColorDic() {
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

void PaintColorController::UploadTxtToCloud() {
  Debuger::Log("----分析上传开始----");
  if (pictures.empty()) return;
  const std::vector<QxColor> letters = ByFightGetQxColorDic(), pixels = pictures[0]->GetAllPiexl();
  std::string text;
  for (size_t begin = 0, end = 0; begin < pixels.size(); begin = end) {
    while (end < pixels.size() && pixels[end] == pixels[begin]) ++end;
    const char letter = LetterOf(pixels[begin], letters);
    if (letter == Bare && !pixels[begin].isNonColor())
      return LogError("no letter for the ink {}", pixels[begin].ToString());
    text += letter;
    if (end - begin > 1) text += std::to_string(end - begin);
  }
  Debuger::Log("{}", text);
  Run(Upload_ToTxt(text, ObjectName));
}

Routine PaintColorController::Upload_ToTxt(std::string text, std::string name) {
  const WebRequest request = WebRequest::Put(PaintText::store + Folder + name, Bytes(text.begin(), text.end()));
  co_await Until([request] { return request.Done(); });
  LogInfo("{}", request.Ok() ? "Upload complete!" : Format("{} {}", request.Status(), request.Error()));
}

void PaintColorController::DownloadTxtFromCloud() { Run(Download_FromCloud(ObjectName)); }

Routine PaintColorController::Download_FromCloud(std::string name) {
  constexpr double Pause = 0.05;
  const WebRequest request = WebRequest::Get(PaintText::store + Folder + name, {.limit = 8 << 20});
  co_await Until([request] { return request.Done(); });
  if (!request.Ok()) {
    LogInfo("{} {}", request.Status(), request.Error());
    co_return;
  }
  Debuger::Log("Upload complete!");
  std::string letters;
  std::vector<int> lengths;
  InitByteTexture(request.Text(), letters, lengths);
  co_await Seconds(Pause);
  SetPiexlByDownload(letters, lengths);
}

void PaintColorController::InitByteTexture(const std::string& text, std::string& letters, std::vector<int>& lengths) {
  Debuger::Log("----解析----{}", text);
  for (size_t i = 0; i < text.size();) {
    const char letter = text[i++];
    if (letter < 'a' || letter > 'z') continue;
    const size_t digits = std::min(text.find_first_not_of("0123456789", i), text.size()) - i;
    letters += letter;
    lengths.push_back(std::max(1, ToInt(std::string_view(text).substr(i, digits))));
    i += digits;
  }
  Debuger::Log("----解析结束----");
}

void PaintColorController::SetPiexlByDownload(const std::string& letters, const std::vector<int>& lengths) {
  if (pictures.empty()) return;
  TextureController& picture = *pictures[0];
  const std::vector<QxColor> colours = ByFightGetQxColorDic();
  const int size = picture.GetWidth() * picture.GetHeight();
  int pixel = 0;
  for (size_t run = 0; run < std::min(letters.size(), lengths.size()); ++run) {
    const int end = pixel + std::clamp(lengths[run], 0, size - pixel);
    const auto ink = static_cast<size_t>(letters[run] - 'a');
    for (; ink < colours.size() && pixel < end; ++pixel)
      picture.SetPiexlWithBeginIndexAfterReconnect(pixel, colours[ink]);
    pixel = end;
  }
  picture.ApplyTex();
}
