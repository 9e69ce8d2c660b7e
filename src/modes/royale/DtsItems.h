// What lies about in a battle royale, and who holds what. The fight server decides, or the rule book where there is
// none; either way it comes through Apply, the only writer. Bag and equipment lists are made from it.
#pragma once

#include <cstdint>
#include <vector>

#include "data/CharacterRecords.h"
#include "data/DtsRows.h"

struct Item;

class DtsItems {
 public:
  static constexpr int RevivePlate = 21001;
  static constexpr uint8_t Seats = 32;

  // The boxes of a plan, in the order that numbers them from 1; their things are numbered from 1 through all of them.
  static std::vector<DTSMapItemData> Boxes(int plan);
  // The boxes, as the fight begins. Those that fall from the sky come after the others; until they have landed their
  // things are out of play.
  static void Fill(int plan, const std::vector<Vec3>& airdrops);
  static inline int FirstAirdrop = 0;                 // the number of its box
  static void Arm(uint8_t seat, const Item& weapon);  // what he jumps with

  static void Apply(const std::vector<DTSItem>& changes);

  static uint8_t OwnSeat();         // 0 once the player has left
  static DTSItem* Find(int index);  // null when there is none
  static bool IsFree(const DTSItem& item) { return item.Effect && (item.Holder == 0 || item.Holder > 100); }
  static std::vector<const DTSItem*> InBox(int box);
  static std::vector<const DTSItem*> HeldBy(uint8_t seat);
  static const DTSItem* Worn(uint8_t seat, int kind);    // of a Subtype1; null when there is none
  static bool IsBetter(const Item& item, uint8_t seat);  // than what he wears of its kind
  static bool IsWorse(const Item& item, uint8_t seat);
  static DTSItem Move(const DTSItem& item, uint8_t holder, bool equiped, int16_t box = 0);
  // The smallest pack that heals so many percent, else the largest; null when he carries none.
  static const DTSItem* PackFor(uint8_t seat, int percent);

  struct Load {
    int mass, most;
  };
  static Load LoadOf(uint8_t seat);  // what he wears weighs, and what he can carry

  // What the player wants. It happens once the fight server, or the rule book, says so.
  static void Take(int index);
  static bool isCanPickup(int pickupMass);  // whether the player can carry so much more
  static bool TakeIfLight(int index);       // else he hears that it is too much
  static void Drop(int index);
  static void Use(int index);
  static void Throw(int index);
  static void HandBack(int index);       // a mate's plate to the mate
  static std::vector<DTSItem> Wishes();  // since the last time

 private:
  static void Wish(int index, uint8_t holder, bool effect, bool equiped);
  static void ListSeat(uint8_t seat);
};
