/*
 * Encodes a hum with Opus and hands the packets to a TalkVoice, some lost and some in the wrong
 * order, then checks that sound keeps coming and ends after the last packet. Another test feeds it
 * bytes that are no voice. Add and Take alternate, with one packet's length of sound taken for
 * each number.
 */
#include "engine/audio/talk.h"

#include <gtest/gtest.h>
#include <opus/opus.h>

#include <cmath>

namespace {

// Seconds of a hum, a packet each 60 ms.
std::vector<Bytes> Hum(int packets) {
  int fault = 0;
  OpusEncoder* const encoder = opus_encoder_create(Talk::Rate, 1, OPUS_APPLICATION_VOIP, &fault);
  std::vector<Bytes> all;
  std::array<float, Talk::PacketSamples> samples;
  for (int i = 0; i < packets; ++i) {
    for (int j = 0; j < Talk::PacketSamples; ++j)
      samples[static_cast<size_t>(j)] = 0.3f * std::sin(static_cast<float>(i * Talk::PacketSamples + j) * 0.1f);
    Bytes packet(Talk::LongestPacket);
    // The encoder returns how many bytes it used, and the packet shrinks to that.
    packet.resize(static_cast<size_t>(opus_encode_float(encoder, samples.data(), Talk::PacketSamples, packet.data(),
                                                        static_cast<int>(packet.size()))));
    all.push_back(std::move(packet));
  }
  opus_encoder_destroy(encoder);
  return all;
}

TEST(TalkTest, AVoiceComesThroughABadNetwork) {
  constexpr int Packets = 100, Lost = 13, Overtaken = 10;
  const std::vector<Bytes> said = Hum(Packets);
  std::vector<int> order(Packets);
  for (int i = 0; i < Packets; ++i) order[static_cast<size_t>(i)] = i;
  // Swaps 10 with 11, 20 with 21 and so on up to 90 with 91.
  for (size_t i = Overtaken; i + 1 < order.size(); i += Overtaken) std::swap(order[i], order[i + 1]);

  TalkVoice voice;
  std::vector<float> heard(AudioSource::Rate * 60 / 1000);
  int loud = 0;
  for (const int number : order) {
    // Drops 5, 18, 31 up to 96, eight in all; sound is taken all the same. At most nine blocks may
    // be quiet.
    if (number % Lost != 5) voice.Add(number, said[static_cast<size_t>(number)]);
    voice.Take(heard);
    double sum = 0;
    for (const float sample : heard) sum += sample * sample;
    loud += std::sqrt(sum / static_cast<double>(heard.size())) > 0.1;
  }
  EXPECT_GT(loud, Packets * 9 / 10);
  for (int i = 0; i < 10; ++i) voice.Take(heard);
  EXPECT_FALSE(voice.Speaks());
  EXPECT_EQ(heard.back(), 0) << "then he is silent";
}

TEST(TalkTest, WhatIsNoVoiceHarmsNobody) {
  TalkVoice voice;
  std::vector<float> heard(AudioSource::Rate);
  // The numbers leap across nearly the whole range of int, where a plain difference would
  // overflow. The low byte gives lengths of 5, 1, 254, 7 and 8.
  for (const int number : {5, -2147483647, 2147483646, 7, 8})
    voice.Add(number, Bytes(static_cast<size_t>(number & 255), 0xff));
  voice.Take(heard);
  for (const float sample : heard) ASSERT_LE(std::abs(sample), 1.5f);
}

}  // namespace
