// What requests to a fight server and its answers consist of, where the names on the wire don't say it.
#pragma once

// Members of both
struct FightLinkEventKeys {
  static constexpr const char *DATA_KEY = "dt", *SOURCE_KEY = "sc", *DESC_KEY = "ds", *CHECK_KEY = "ck";
};

struct Command {
  static constexpr const char *DataForwardCMD = "f", *DataForwardFreqCMD = "r";  // of others; the picture of a fight
  static constexpr const char *MightDataForward = "mdfw", *ChickDataForward = "chick";  // records of fights, of royales
  static constexpr const char* TowerDataForwardCmd = "td";                              // the picture of a tower push
};
