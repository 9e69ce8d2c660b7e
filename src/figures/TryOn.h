// A figure in a raw image that wears what is chosen, and that a finger turns:
//
//   <raw name="Model" rect="-230,0,420,480" bind="mModel"/>        Ref<TryOn> mModel;
//
//   View->mModel->Show();        // the player, as he is dressed now and later
//   View->mModel->ChangeAnimation(itemId);   // with this on top, or playing it; 0 takes it off again
//
// With components="TryOn" keeps="true" what was tried before stays on, so that one can put together an outfit.
//
// It ends with its node, and isn't drawn while that is hidden. A template alone can show a model, too:
//
//   <raw name="Robot" components="TryOn" model="Model/Models/Mechanics_Show.rs"/>
#pragma once

#include "engine/ui/pointer.h"
#include "ui/CharacterModel.h"

struct Item;

class TryOn : public DragHandler {
 public:
  static constexpr bool AddedWhenBound = true;
  std::string model;   // shown from the start
  bool keeps = false;  // what was tried before, until 0 takes everything off

  void Show();
  void Show(const CharacterLook& someone);
  void ShowModel(const std::string& bundle);  // something else, such as "Model/Models/BoxNpc.rs"
  void ChangeAnimation(int changeID);
  static constexpr int Unarmed = -1;  // to try: nothing, and no weapon in the hands
  void Greet();
  Ref<SceneObject> Figure() const { return _playerModel; }
  CharacterLook Look() const;  // with what is tried

  void OnCreated() override;
  void OnStarted() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDrag(const PointerEvent& event) override;
  FIELDS(model, keeps)

 private:
  void LoadChaModel();  // what is asked for, now
  void Stand(CharacterLook look);
  void Present(const Item& item);
  void Hold(const char* treasure);
  void PlayJHAnimation(const Ref<SceneObject>& who, const Item& JHItem, size_t jhIndex);
  Routine LeavePrints(int footprint);

  bool asked = false, own = true;  // own: follows the player's outfit
  CharacterLook worn;
  std::string bundle;      // of a model that is no character
  std::vector<int> tries;  // the last one is presented
  Ref<SceneObject> stand, _playerModel, partner, held;
  int sex = 0;  // of the figure
  std::string stage;
  Running prints;
  std::vector<Ref<SceneObject>> left;  // by his feet
};
