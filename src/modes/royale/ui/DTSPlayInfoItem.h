// A team mate in a row of a battle royale's windows. Each template has the nodes that it needs; what changes follows by
// itself.
#pragma once

#include "data/RoomInfo.h"
#include "ui/UILogic.h"

class Image;
class Text;

class DTSPlayInfoItem : public UIMonoBase {
 public:
  Ref<Text> Name, Num, State;
  Ref<Image> Blood, Colour;
  Ref<SceneObject> Down, Dead;  // shown in his place while he is
  Ref<UIWrapper> Head, Button;
  static constexpr std::string_view OptionalFields =
      " ResetBgRectTrans PerspevtiveObj Head Name Num State Blood Colour Down Dead Button ";
  FIELDS_AFTER(UIMonoBase, Head, Name, Num, State, Blood, Colour, Down, Dead, Button)

  void Show(const RoomInfo::Seat& seat, int number = 0);
  void OnFrame() override;

  // One for each member of the list; rows that are left over hide.
  static void ShowAll(const std::vector<Ref<DTSPlayInfoItem>>& rows, const RoomInfo::Seats& seats);
  const RoomInfo::Seat& UserInfo() const { return userInfo; }

 private:
  void UpdateBlood();
  RoomInfo::Seat userInfo;
};
