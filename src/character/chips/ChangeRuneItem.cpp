// On an entry of a list of chips: a long press tells more about its chip.
#include "ui/Screens.h"
#include "ui/TouchWidgets.h"

class ChangeRuneItem : public Component {
 public:
  int Num = 0, ItemID = 0;
  FIELDS(Num, ItemID)
  void OnStarted() override {
    Object().GetOrAdd<LongPressEnterUp>()->AddEvent(
        [this] {
          if (ItemID) Screens::Open("ItemPropertyUI", ItemID);
        },
        {});
  }
};

static const RegisterComponent<ChangeRuneItem> registered;
