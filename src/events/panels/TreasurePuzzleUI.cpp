/*
 * Cuts the picture of the goal's first cost item into a grid of three by three, mixes it and lets
 * the player swap two pieces at a time until it is whole. `pieces` says which image lies in each
 * place and `places` where that place is; OnStarted fills both together, in the template's order,
 * so a sorted `pieces` means a finished picture. A click leads from ClickImage through Place to
 * CheckPuzzleOver, which brings up the button for GetReward.
 */
#include "events/panels/TreasurePuzzleUI.h"

#include "data/ArtResource.h"
#include "data/Item.h"
#include "engine/base/random.h"
#include "engine/scene/tween.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/OpenGift.h"
#include "ui/UIService.h"

static const RegisterComponent<TreasurePuzzleUIMono> view;

static constexpr size_t Side = 3;

// Goal and claim are captured by value, so the window doesn't depend on the caller's objects.
void TreasurePuzzleUI::Show(const Goal& goal, ClaimCall claim) {
  Open("treasurepuzzleui",
       [=](TreasurePuzzleUI& window) {
         window.goal = goal;
         window.claim = claim;
       },
       {.once = true});
}

void TreasurePuzzleUI::OnStarted() {
  View->mBackBtn->BindClick([this] { Close(); });
  View->mGetBtn->SetShow(false);
  View->mFrame->SetActive(false);
  View->mGetBtn->BindClick([this] { GetReward(); });
  const Item* const item = goal.costs.empty() ? nullptr : Item::GetItemByID(goal.costs[0].ItemId);
  const std::shared_ptr<Texture> picture = item ? UIService::GetUITexture(ArtUrl(item->Model)) : nullptr;
  // Without a picture there is nothing to solve. The back button was bound before this, so the
  // window can still be closed.
  if (!picture) return;
  View->mOriginalImage->SetTexture(picture);
  // Of a wide picture its middle.
  const Vec2 size = View->mOriginalImage->Get<Rect>()->Size();
  // In shares of the picture, with its full height in use: a frame of 400 by 300 gives a height to
  // width ratio of 0.75, so the cut runs from 0.125 to 0.875.
  const float width = size.y / size.x, left = (1 - width) / 2;
  for (size_t i = 0; i < View->mPuzzleImages.size(); ++i) {
    RawImage& piece = *View->mPuzzleImages[i];
    constexpr float Part = 1.0f / Side;
    // Piece 0 is at the top left and takes row 2, piece 8 takes row 0.
    const size_t row = Side - 1 - i / Side;  // pictures count from below
    const Vec2 part(width * Part, Part);
    const Vec2 corner = Vec2(left, 0) + Vec2(i % Side, row) * part;
    piece.SetTexture(picture);
    piece.SetArea({corner, corner + part});
    places.push_back(piece.Object().LocalPosition());
    pieces.push_back(i);
    // The handler knows its image, not its place, because images move with each swap. The place is
    // looked up in `pieces` at the moment of the click.
    piece.Object().GetOrAdd<UIWrapper>()->BindClick(
        [this, i] { ClickImage(static_cast<size_t>(std::ranges::find(pieces, i) - pieces.begin())); });
  }
  RandomPos();
}

void TreasurePuzzleUI::RandomPos() {
  // Mixes again as long as the result is in order, so the player never starts with a finished
  // picture. This needs at least two pieces: a single one is always in order.
  do
    for (size_t i = pieces.size() - 1; i > 0; --i)
      std::swap(pieces[i], pieces[static_cast<size_t>(Random::Range(0, static_cast<int>(i) + 1))]);
  while (IsWhole());
  for (size_t i = 0; i < pieces.size(); ++i) Place(i);
}

void TreasurePuzzleUI::Place(size_t place) {
  Tween::MoveLocal(View->mPuzzleImages[pieces[place]]->Object(), places[place], 0.2f);
}

bool TreasurePuzzleUI::IsWhole() const { return std::ranges::is_sorted(pieces); }

void TreasurePuzzleUI::ClickImage(size_t place) {
  View->mFrame->SetActive(true);
  View->mFrame->SetLocalPosition(places[place]);
  if (IsWhole()) return;
  // The first click only remembers its place. A second click on the same place swaps the piece
  // with itself, which amounts to dropping the choice.
  if (!first) return void(first = place);
  std::swap(pieces[*first], pieces[place]);
  Place(*first), Place(place);
  first.reset();
  CheckPuzzleOver();
}

void TreasurePuzzleUI::CheckPuzzleOver() {
  if (!IsWhole()) return;
  View->mFrame->SetActive(false);
  View->mGetBtn->SetShow(true);
  // Image 4 is the middle one, and in a whole picture it also lies in the middle place.
  EffectRecoveryManager::ShowOn(View->mPuzzleImages[Side * Side / 2]->Object(),
                                EffectRecoveryManager::GetEffectObject("Treasure_Open"));
}

void TreasurePuzzleUI::GetReward() {
  // The claim is emptied before it is called, so a second press during the wait before closing
  // asks for nothing.
  if (const ClaimCall once = std::exchange(claim, {})) once(OpenGift::On(View->mGetBtn->Object()));
  After(1, [this] { Close(); });
}
