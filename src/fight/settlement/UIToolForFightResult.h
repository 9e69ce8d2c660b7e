// How good a fighter was in a battle royale: three marks of 0 to 100, and the grade that they make with his place.
#pragma once

class UIToolForFightResult {
 public:
  static float GetLiveScore(float liveTime, float maxTime);
  static float GetKillScore(float killCount, float maxCount);
  static float GetHurtScore(int hurtValue, float maxHurt);
  // 1 to 4. `teamRank` below 1: who fought alone.
  static int GetFinalScore(float liveScore, float killScore, float hurtScore, int selfRank, int teamRank);
};
