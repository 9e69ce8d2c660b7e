// One letter in a window of its own. Closing it deletes the letter, unless something in it waits to be taken.
#pragma once

#include "engine/base/json.h"
#include "ui/UILogic.h"

class MailInfoUI : public UISingleton<MailInfoUI> {
 public:
  MailInfoUI() { UIType = UITypes::界面; }
  // {"ar":1 when every letter was read,"name":SENDER,"title":..,"time":..,"cnt":TEXT,"itid0":ITEM,"num0":COUNT,...}
  static void Show(const Json& data, int chaMailID, int noread);
  void OnStarted() override;
  void GuiderReceive(std::function<void()> callback = {});  // takes what is in it, then calls back

  int chaMailID = 0;
  bool isReward = false;  // something waits to be taken

 private:
  static constexpr int Slots = 5;
  void CloseMail();
  void HideItems();
  void ShowItem(int item, int count);

  Json data;
  int NoReadNum = 0;
  int itemIdx = 1;  // the next free slot
};
