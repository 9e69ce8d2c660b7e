// A team mate in a row of a battle royale's windows. Each template has the nodes that it needs; what changes follows by
// itself.
#pragma once

#include "data/RoomInfo.h"
#include "ui/UILogic.h"

class Image;
class RawImage;
class Text;

class MateRow : public UIMonoBase {
 public:
  Ref<RawImage> Head;
  Ref<Text> Name, Num, State;
  Ref<Image> Blood, Colour;
  Ref<SceneObject> Down, Dead;  // shown in his place while he is
  Ref<UIWrapper> Button;
  static constexpr std::string_view OptionalFields =
      " ResetBgRectTrans PerspevtiveObj Head Name Num State Blood Colour Down Dead Button ";
  FIELDS_AFTER(UIMonoBase, Head, Name, Num, State, Blood, Colour, Down, Dead, Button)

  void Show(const RoomInfo::Seat& seat, int number = 0);
  void OnFrame() override;

  static void DrawHead(const Tracked& owner, const RoomUserInfo& seat, Ref<RawImage> into);  // with his hat
  // One for each member of the list; rows that are left over hide.
  static void ShowAll(const std::vector<Ref<MateRow>>& rows, const RoomInfo::Seats& seats);
  const RoomInfo::Seat& Mate() const { return mate; }

 private:
  void Refresh();
  RoomInfo::Seat mate;
};
