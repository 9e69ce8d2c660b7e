#include "lobby/ZhuchengController2D.h"

#include "core/GameDelegateMgr.h"
#include "lobby/ZhuChengUI.h"
#include "ui/CharacterModel.h"

static const RegisterComponent<ZhuchengController2D> registered;

void ZhuchengController2D::OnStarted() {
  GameDelegateMgr::RegEquipChange(*this, [this] { Dress(); });
  Dress();
  ZhuChengUI::Show();
}

void ZhuchengController2D::Dress() {
  CharacterModel::Make(*this, CharacterLook::Own(), [this](Ref<SceneObject> made) {
    if (!made) return;
    if (figure) figure->DestroyNow();
    figure = made;
    made->SetParent(stand, Keep::Local);
  });
}
