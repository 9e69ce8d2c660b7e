// The pot of ink that fills while the own fighter swims.
#pragma once

class PotUI {
 public:
  static bool IsOpen() { return false; }
  static void Close();
};
