#include "lobby/ZhuchengPlayerManager2D.h"

#include "data/GameDelegateMgr.h"
#include "ui/CharacterModel.h"

static const RegisterComponent<ZhuchengPlayerManager2D> registered;

void ZhuchengPlayerManager2D::OnStarted() {
  GameDelegateMgr::RegEquipChange(*this, [this] { Dress(); });
  Dress();
}

void ZhuchengPlayerManager2D::Dress() {
  CharacterModel::Make(*this, CharacterLook::Own(), [this](Ref<SceneObject> made) {
    if (!made) return;
    if (figure) figure->DestroyNow();
    figure = made;
    made->SetParent(Object(), Keep::Local);
  });
}

void ZhuchengPlayerManager2D::RotateCamera(float degrees) {
  Object().SetLocalEuler({0, Object().LocalEuler().y - degrees, 0});
}
