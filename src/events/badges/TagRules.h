// What lights the red dots: one question each, asked of the player's goals and records. What `first` and `second` mean
// stands beside each; -1 is any.
#pragma once

namespace TagRules {

// Of every day
bool DayTask(int, int);
bool SevenDays(int, int);
bool SignIn(int, int);
bool Achievements(int type, int subType);  // type -2: the gifts of achievement levels alone
bool Mail(int, int);
bool Friends(int, int);
bool PrivateTalk(int, int);
bool GuildApplicants(int, int);
bool SeasonBadge(int, int);
bool LevelMap(int level, int);

// Of events. Number 0 stands for what everybody gets at any time, in the same window.
bool Event(int event, int kindOfCondition);
enum Always { LevelGift = 1, MonthlySignIn };
bool LevelRace(int, int);
bool StepRace(int, int);
bool Races(int, int);            // either
bool StepGifts(int, int);        // for each rank step
bool CarnivalDay(int day, int);  // from 0
bool FirstCharge(int, int);
bool Camp(int, int);  // anything to do or to collect
bool CampPoints(int, int);
bool CampRank(int, int);
bool CampFinal(int, int);
bool NewYearDinner(int, int);
bool NewYearGroup(int, int button);
bool NewYearRebate(int, int);
bool NewYear(int, int);  // any of the three

// Some of it only the server knows; its answer refreshes the dots.
void AskNewYearDinner();
void AskNewYearGroup();
void AskNewYear();
// The player's place in a race that is over, 1 for levels and 2 for steps; 0 while it isn't known.
int FinalRank(int race);

}  // namespace TagRules
