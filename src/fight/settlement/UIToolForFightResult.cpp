/*
 * Turns survival time, kills and damage into marks, and the marks together with the ranks into a
 * grade.
 */
#include "fight/settlement/UIToolForFightResult.h"

#include "core/Debuger.h"
#include "engine/base/random.h"

// More than the maximum counts as the maximum.
static float Part(float value, float of) {
  const float part = value / of;
  return part > 1 ? 1 : part;
}

float UIToolForFightResult::GetLiveScore(float liveTime, float maxTime) {
  const float part = Part(liveTime, maxTime);
  // Less than a tenth of the time earns nothing.
  return part >= 0.1f ? 100 * part : 0;
}

float UIToolForFightResult::GetKillScore(float killCount, float maxCount) {
  const struct {
    bool reached;
    float from, to, low, high;  // parts, and their marks
  } bands[] = {{Part(killCount, maxCount) >= 0.4f, 0.4f, 1, 90, 100},
               {Part(killCount, maxCount) >= 0.2f, 0.2f, 0.4f, 60, 80},
               {Part(killCount, maxCount) >= 0.1f, 0.1f, 0.2f, 40, 60},
               {killCount >= 1, 1 / maxCount, 0.1f, 20, 40}};
  // The first band reached from the top counts. 6 kills of 20 are a part of 0.3, which gives 60 +
  // 0.1 / 0.2 * 20 = 70. The last band is used just below a tenth with at least one kill, so
  // maxCount is above 10 there and the divisor stays positive.
  for (const auto& band : bands)
    if (band.reached)
      return band.low + (Part(killCount, maxCount) - band.from) / (band.to - band.from) * (band.high - band.low);
  return Random::Range(10.0f, 20.0f);
}

float UIToolForFightResult::GetHurtScore(int hurtValue, float maxHurt) {
  return GetKillScore(static_cast<float>(hurtValue), maxHurt);
}

int UIToolForFightResult::GetFinalScore(float liveScore, float killScore, float hurtScore, int selfRank, int teamRank) {
  int high = 0, good = 0;
  for (const float score : {liveScore, killScore, hurtScore}) {
    // A mark of 90 counts as high and as good.
    high += score >= 90;
    good += score >= 50;
  }
  int grade = 0;
  if (teamRank < 1) {
    const int place = selfRank < 1 || selfRank > 19 ? 1 : selfRank > 10 ? 2 : selfRank > 4 ? 3 : 4;
    // The better of place and marks decides, so one high mark makes up for a poor place.
    grade = std::max(place, high ? 4 : good >= 2 ? 3 : good + 1);
  } else {
    const int place = teamRank > 9 ? 1 : selfRank < 1 ? 0 : selfRank > 5 ? 3 : selfRank > 3 ? 6 : 10;
    // Third with two good marks has 10 + 4 = 14, grade 4; sixth with the same has 3 + 4 = 7, grade
    // 2.
    const int total = place + (high ? 8 : good >= 2 ? 4 : good + 1);
    grade = total >= 14 ? 4 : total >= 10 ? 3 : total >= 5 ? 2 : 1;
  }
  Debuger::Log("结算 Score:{}", grade);
  return grade;
}
