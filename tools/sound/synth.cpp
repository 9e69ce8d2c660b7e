/*
 * Turns lines of text into an Ogg Vorbis file in memory. MakeSound hands the text to Compose,
 * which first reads all lines and keeps notes and single tones in lists. It renders them only
 * afterwards, because the place of a note depends on the tempo and the length of a loop on its
 * last step. Render mixes one tone after another into a shared Track, Echo adds delayed copies to
 * the finished mix, and Encode compresses the result. Faults in the text travel as exceptions up
 * to MakeSound.
 */
#include "synth.h"

#include <vorbis/vorbisenc.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <sstream>
#include <stdexcept>

namespace {

constexpr double rate = 44100, pi = 3.14159265358979;

struct Slide {
  double from = 0, to = 0;
  // Moves by equal ratios, not equal steps: 880>1320 is at about 1078 halfway. A ratio needs two
  // positive ends; otherwise `from` holds throughout.
  double At(double fraction) const { return from > 0 && to > 0 ? from * std::pow(to / from, fraction) : from; }
};

struct Tone {
  std::string wave;
  Slide pitch;
  double seconds = 0, at = 0, volume = 0.5, attack = 0.002, fade = 0, pan = 0, high = 0, vibrato = 0, depth = 0;
  Slide low;
};

// Both sides are kept at the same length. A looping track needs its final length before the first
// Add, because positions beyond the end wrap round by it; any other track grows as needed.
struct Track {
  std::vector<double> left, right;
  bool loops = false;

  void Add(size_t at, double l, double r) {
    if (loops) at %= left.size();
    if (at >= left.size()) left.resize(at + 1), right.resize(at + 1);
    left[at] += l;
    right[at] += r;
  }
};

double Number(const std::string& word) {
  size_t end = 0;
  const double value = std::stod(word, &end);
  if (end != word.size()) throw std::runtime_error("\"" + word + "\" is no number");
  return value;
}

Slide ToSlide(const std::string& word) {
  const size_t arrow = word.find('>');
  const double from = Number(word.substr(0, arrow));
  return {from, arrow == std::string::npos ? from : Number(word.substr(arrow + 1))};
}

// The words after the wave: pitch and seconds where they stand, then pairs.
Tone ReadTone(const std::string& wave, std::istringstream& words) {
  Tone tone;
  tone.wave = wave;
  std::vector<Slide> plain;
  for (std::string word; words >> word;) {
    if (std::isdigit(static_cast<unsigned char>(word[0]))) {
      plain.push_back(ToSlide(word));
      continue;
    }
    std::string value;
    if (!(words >> value)) throw std::runtime_error("nothing after \"" + word + "\"");
    const std::map<std::string, double*> numbers = {{"at", &tone.at},         {"volume", &tone.volume},
                                                    {"attack", &tone.attack}, {"fade", &tone.fade},
                                                    {"pan", &tone.pan},       {"high", &tone.high}};
    if (const auto known = numbers.find(word); known != numbers.end()) {
      *known->second = Number(value);
    } else if (word == "low") {
      tone.low = ToSlide(value);
    } else if (word == "vibrato" && value.find('*') != std::string::npos) {
      tone.vibrato = Number(value.substr(0, value.find('*')));
      tone.depth = Number(value.substr(value.find('*') + 1));
    } else {
      throw std::runtime_error("unknown word \"" + word + "\"");
    }
  }
  // Noise has no pitch, so its first plain number is already the seconds. In "sine 880>1320 0.08"
  // the pitch is 880>1320 and the seconds are 0.08.
  if (wave != "noise" && !plain.empty()) {
    tone.pitch = plain.front();
    plain.erase(plain.begin());
  }
  if (!plain.empty()) tone.seconds = plain.front().from;
  return tone;
}

double Wave(const std::string& wave, double phase, uint32_t& chance) {
  if (wave == "sine") return std::sin(phase * 2 * pi);
  if (wave == "triangle") return 4 * std::abs(phase - 0.5) - 1;
  // The corners are rounded, or high notes would hiss.
  if (wave == "square") return std::tanh(6 * std::sin(phase * 2 * pi)) * 0.7;
  if (wave == "saw") return (2 * phase - 1) * std::min(1.0, 12 * std::min(phase, 1 - phase)) * 0.8;
  // The product may overflow: unsigned arithmetic wraps at 2^32, and dividing by 2^31 brings the
  // result into -1 to just under 1.
  chance = chance * 1664525 + 1013904223;
  return static_cast<double>(chance) / 2147483648.0 - 1;
}

void Render(const Tone& tone, Track& track) {
  constexpr double release = 0.015;  // no click at the end
  const auto length = static_cast<size_t>((tone.seconds + release) * rate);
  const auto start = static_cast<size_t>(std::lround(tone.at * rate));
  double phase = 0, smooth = 0, smoother = 0, slow = 0;
  uint32_t chance = 12345;
  for (size_t i = 0; i < length; ++i) {
    // `part` runs from 0 to 1 over the tone and stays at 1 in the release, where slides rest at
    // their ends. The division needs `seconds` above 0, which Compose sees to before it calls
    // Render.
    const double time = static_cast<double>(i) / rate, part = std::min(1.0, time / tone.seconds);
    const double sway = 1 + tone.depth * std::sin(time * tone.vibrato * 2 * pi);
    // The phase is summed up step by step and not computed from the time, because a moving pitch
    // would otherwise make it jump.
    phase = std::fmod(phase + tone.pitch.At(part) * sway / rate, 1.0);
    double sample = Wave(tone.wave, phase, chance);
    if (tone.low.from > 0) {
      // Each filter goes a share of the way to the new sample, at 900 Hz about 0.12 of it. Two in
      // a row cut the higher parts more steeply.
      const double share = 1 - std::exp(-2 * pi * tone.low.At(part) / rate);
      smooth += (sample - smooth) * share;
      smoother += (smooth - smoother) * share;
      sample = smoother;
    }
    if (tone.high > 0) {
      slow += (sample - slow) * (1 - std::exp(-2 * pi * tone.high / rate));
      sample -= slow;
    }
    double loudness = tone.volume * std::min(1.0, time / std::max(tone.attack, 1e-4));
    // The halving starts after the attack: with attack 0.002 and fade 0.06 a quarter is left at
    // 0.122 seconds.
    if (tone.fade > 0) loudness *= std::exp2(-std::max(0.0, time - tone.attack) / tone.fade);
    if (time > tone.seconds) loudness *= std::max(0.0, 1 - (time - tone.seconds) / release);
    track.Add(start + i, sample * loudness * std::min(1.0, 1 - tone.pan),
              sample * loudness * std::min(1.0, 1 + tone.pan));
  }
}

// "c#4" or "eb3"; a4 is 440.
double PitchOf(const std::string& note) {
  // The index of a letter is its distance from c in semitones, and the blanks hold the places of
  // the black keys: d is 2, e 4, f 5, a 9.
  static const std::string letters = "c d ef g a b";
  const size_t step = letters.find(note[0]);
  if (step == std::string::npos || note.size() < 2) throw std::runtime_error("\"" + note + "\" is no note");
  const double shift = note[1] == '#' ? 1 : note[1] == 'b' ? -1 : 0;
  const double octave = Number(note.substr(shift == 0 ? 1 : 2));
  // "eb3" has step 4, shift -1 and octave 3, which makes 440 * 2^(-6/12 - 1), about 155.6.
  return 440 * std::exp2((static_cast<double>(step) - 9 + shift) / 12 + octave - 4);
}

struct Note {
  Tone tone;
  double step, steps;
};

// Adds a line of notes after those that the instrument already has; returns its end.
double ReadNotes(const Tone& instrument, std::istringstream& words, double from, std::vector<Note>& notes) {
  std::vector<std::string> steps;
  int times = 1;
  for (std::string word; words >> word;) {
    if (word == "|") continue;
    if (word[0] == 'x')
      times = static_cast<int>(Number(word.substr(1)));
    else
      steps.push_back(word);
  }
  for (int time = 0; time < times; ++time) {
    size_t held = notes.size();  // the first of the notes that "-" makes longer
    for (const std::string& step : steps) {
      if (step == "-") {
        for (size_t i = held; i < notes.size(); ++i) ++notes[i].steps;
      } else {
        // A chord moves `held` to its first note, so "-" lengthens both notes of "e4+g4". After
        // "." the chord is empty and `held` is at the end, so "-" only prolongs the silence.
        held = notes.size();
        std::istringstream chord(step == "." ? "" : step);
        for (std::string name; std::getline(chord, name, '+');) {
          notes.push_back({instrument, from, 1});
          if (name != "*") notes.back().tone.pitch = {PitchOf(name), PitchOf(name)};
        }
      }
      ++from;
    }
  }
  return from;
}

// Adds copies of the dry sound, each `loudness` times as loud as the one before, while they are
// above 0.03: 0.4 gives 0.4, 0.16 and 0.064. `loudness` must be below 1, or the loop wouldn't end.
// In a looping track the last echoes wrap round to the start.
void Echo(Track& track, double seconds, double loudness) {
  const auto delay = static_cast<size_t>(seconds * rate);
  const size_t length = track.left.size();
  Track dry = track;
  double strength = loudness;
  for (size_t turn = 1; strength > 0.03; ++turn, strength *= loudness)
    for (size_t i = 0; i < length; ++i)
      // From side to side.
      track.Add(i + delay * turn, (turn % 2 ? dry.right : dry.left)[i] * strength,
                (turn % 2 ? dry.left : dry.right)[i] * strength);
}

Track Compose(const std::string& text) {
  Track track;
  double tempo = 0, echoSeconds = 0, echoLoudness = 0;
  std::map<std::string, Tone> instruments;
  std::map<std::string, double> ends;
  std::vector<Note> notes;
  std::vector<Tone> tones;
  std::istringstream lines(text);
  int number = 0;
  for (std::string line; std::getline(lines, line);) {
    ++number;
    std::istringstream words(line);
    std::string first;
    if (!(words >> first) || first[0] == '#') continue;
    try {
      if (first == "tempo") {
        words >> tempo;
      } else if (first == "echo") {
        words >> echoSeconds >> echoLoudness;
      } else if (first == "instrument") {
        std::string name, wave;
        words >> name >> wave;
        instruments[name] = ReadTone(wave, words);
      } else if (const auto known = instruments.find(first); known != instruments.end()) {
        // A new name starts at step 0, the value that the map makes for it; a later line starts
        // where the instrument's previous one ended.
        ends[first] = ReadNotes(known->second, words, ends[first], notes);
      } else if (first == "sine" || first == "triangle" || first == "square" || first == "saw" || first == "noise") {
        tones.push_back(ReadTone(first, words));
      } else {
        throw std::runtime_error("unknown word \"" + first + "\"");
      }
    } catch (const std::exception& fault) {
      throw std::runtime_error("line " + std::to_string(number) + ": " + fault.what());
    }
  }
  if (!notes.empty()) {
    if (tempo <= 0) throw std::runtime_error("a tune needs a tempo");
    const double step = 60 / tempo / 4;
    double last = 0;
    for (const auto& [name, end] : ends) last = std::max(last, end);
    // This comes before any Render: Add needs the length to wrap the tails of late notes to the
    // start, which closes the loop.
    track.loops = true;
    track.left.resize(static_cast<size_t>(last * step * rate));
    track.right.resize(track.left.size());
    for (Note& note : notes) {
      note.tone.at = note.step * step;
      // An instrument with seconds of its own keeps them, so "-" doesn't make its notes longer.
      if (note.tone.seconds <= 0) note.tone.seconds = note.steps * step;
      Render(note.tone, track);
    }
  }
  for (const Tone& tone : tones) {
    if (tone.seconds <= 0) throw std::runtime_error("a tone needs its seconds");
    Render(tone, track);
  }
  if (track.left.empty()) throw std::runtime_error("there is no tone in it");
  if (echoLoudness > 0 && echoLoudness < 1) Echo(track, echoSeconds, echoLoudness);
  return track;
}

std::vector<uint8_t> Encode(const Track& track) {
  std::vector<uint8_t> file;
  vorbis_info info;
  vorbis_info_init(&info);
  vorbis_encode_init_vbr(&info, 2, static_cast<long>(rate), 0.4f);
  vorbis_comment comment;
  vorbis_comment_init(&comment);
  vorbis_dsp_state state;
  vorbis_analysis_init(&state, &info);
  vorbis_block block;
  vorbis_block_init(&state, &block);
  ogg_stream_state stream;
  ogg_stream_init(&stream, 1);

  ogg_packet packets[3];
  vorbis_analysis_headerout(&state, &comment, &packets[0], &packets[1], &packets[2]);
  for (ogg_packet& packet : packets) ogg_stream_packetin(&stream, &packet);
  const auto write = [&](auto next) {
    ogg_page page;
    while (next(&stream, &page)) {
      file.insert(file.end(), page.header, page.header + page.header_len);
      file.insert(file.end(), page.body, page.body + page.body_len);
    }
  };
  // Vorbis wants the audio to begin on a fresh page, so the headers are flushed first.
  write(ogg_stream_flush);
  constexpr size_t chunk = 4096;
  // With `<=` the last pass has fewer than 4096 samples even if the length is a multiple: 8192
  // gives 4096, 4096 and 0. That pass reports the end.
  for (size_t at = 0; at <= track.left.size(); at += chunk) {
    const size_t count = std::min(chunk, track.left.size() - at);
    float** room = vorbis_analysis_buffer(&state, chunk);
    for (size_t i = 0; i < count; ++i) {
      // What is too loud is pressed together and not cut.
      room[0][i] = static_cast<float>(std::tanh(track.left[at + i]));
      room[1][i] = static_cast<float>(std::tanh(track.right[at + i]));
    }
    // A count of 0 means the end of the stream to the encoder, so an empty chunk is reported only
    // by the next line.
    if (count) vorbis_analysis_wrote(&state, static_cast<int>(count));
    if (count < chunk) vorbis_analysis_wrote(&state, 0);  // the end
    while (vorbis_analysis_blockout(&state, &block) == 1) {
      vorbis_analysis(&block, nullptr);
      vorbis_bitrate_addblock(&block);
      ogg_packet packet;
      while (vorbis_bitrate_flushpacket(&state, &packet)) ogg_stream_packetin(&stream, &packet);
      write(ogg_stream_pageout);
    }
  }
  write(ogg_stream_flush);
  // Cleared in the reverse order of their making; the info goes last, since the encoder state
  // refers to it.
  ogg_stream_clear(&stream);
  vorbis_block_clear(&block);
  vorbis_dsp_clear(&state);
  vorbis_comment_clear(&comment);
  vorbis_info_clear(&info);
  return file;
}

}  // namespace

std::vector<uint8_t> MakeSound(const std::string& text, std::string& fault) {
  try {
    return Encode(Compose(text));
  } catch (const std::exception& caught) {
    fault = caught.what();
    return {};
  }
}
