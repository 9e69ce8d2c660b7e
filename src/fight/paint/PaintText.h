// The ink of a map as text: runs of a letter for each colour and the run's length, "a3zb". Kept on the web.
#pragma once

#include <optional>
#include <string>
#include <string_view>

class TextureController;

class PaintText {
 public:
  // Nothing when there is a colour that the fight style doesn't know.
  static std::optional<std::string> Write(const TextureController& picture);
  // Only where nobody painted since.
  static void Read(std::string_view text, TextureController& picture);

  // All pictures, a letter for each pixel of every `step`th row and column: stories compare what their clients see.
  static std::string Sample(int step);

  // The floor's ink, to the store and back.
  static void UploadTxtToCloud();
  static void Download_FromCloud();
  static std::string store;  // its address, with a "/" at the end
};
