#include "ui/UIWarpContent.h"

static const RegisterComponent<UIWarpContent> registered;

void UIWarpContent::SetOnInitializeItem(OnInitializeItem onInitializeItem) {
  fill = [call = std::move(onInitializeItem)](int index, Ref<SceneObject> row) {
    // Tutorials find rows by these names.
    row->SetName(Format("{:D2}", index));
    if (call) call(row, index);
  };
}

void UIWarpContent::AddItem(int dataIndex) {
  if (dataIndex >= 0 && dataIndex <= Count()) SetCount(Count() + 1);
}

void UIWarpContent::DelItem(int dataIndex) {
  if (dataIndex >= 0 && dataIndex < Count()) SetCount(Count() - 1);
}

TYPE_HERE(UIWarpContent)
