/*
 * Turns ink into letters by its place in the fight's list of colours.
 */
#include "fight/paint/PaintText.h"

#include "core/Settings.h"
#include "fight/paint/PaintColorController.h"

std::string PaintText::store(Settings::ObjectStore);

// Needs an exact match; the third colour gives 'c'.
char PaintText::LetterOf(const QxColor& ink, const std::vector<QxColor>& letters) {
  const auto letter = std::find(letters.begin(), letters.end(), ink);
  return letter == letters.end() ? Bare : static_cast<char>('a' + (letter - letters.begin()));
}

// Needs a PaintColorController and a step above 0, or the loops never end. Rows of 5 pixels at
// step 2 give 3 letters each.
std::string PaintText::Sample(int step) {
  const std::vector<QxColor> letters = PaintColorController::ByFightGetQxColorDic();
  std::string text;
  for (const TextureController* const picture : PaintColorController::Instance->Pictures())
    for (int y = 0; y < picture->GetHeight(); y += step)
      for (int x = 0; x < picture->GetWidth(); x += step) text += LetterOf(picture->GetPiexl(x, y), letters);
  return text;
}
