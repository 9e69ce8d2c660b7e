// The microphone, one recording at a time.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

class Recorder {
 public:
  static constexpr int Rate = 8000, MostSeconds = 30;
  static bool Start();  // false without a microphone, or when it may not be used
  // A WAV of 16 bits; empty when nothing was recorded. What is longer than allowed is cut.
  static std::vector<uint8_t> Stop();
  static float Seconds(const std::vector<uint8_t>& wav);
  // Whether a recorder wrote this. Other sounds can be hours long in a few bytes.
  static bool IsRecording(std::span<const uint8_t> wav);
};
