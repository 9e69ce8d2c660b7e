// Makes sounds from a few lines of text, so that content/ holds readable sources.
//
// An effect is a heap of tones, one a line, each with what it needs of the words behind it:
//   sine 880>1320 0.08 volume 0.5 fade 0.06
//   noise 0.3 low 4000>400 at 0.02
// Waves: sine, triangle, square, saw, noise. "a>b" slides from a to b. Then come the seconds.
//   at S        when it begins             attack S   until it is at its loudest
//   volume 0..1                            fade S     half of it is gone after so long; without it the tone holds
//   low HZ>HZ   takes away what is higher  high HZ    takes away what is lower
//   vibrato HZ*DEPTH                       pan -1..1  left, right
//
// A tune has a tempo, instruments (a tone without time) and lines of notes. It loops without a seam:
//   tempo 120                              quarters a minute; a step is a sixteenth
//   instrument bass triangle volume 0.6 fade 0.2 low 900
//   instrument kick sine 130>45 0.2 fade 0.05
//   bass | c2 . . c2 - . g2 . | x4         "." silence, "-" holds the last note, "e4+g4" together, x4 four times
//   kick | * . . . * . . . | x4            "*" an instrument that has a pitch of its own
// Lines of one instrument follow each other, different ones sound together.
//   echo S LOUDNESS                        for the whole sound
#pragma once

#include <cstdint>
#include <string>
#include <vector>

// An OGG file. Empty, with the reason in `fault`, when the text can't be understood.
std::vector<uint8_t> MakeSound(const std::string& text, std::string& fault);
