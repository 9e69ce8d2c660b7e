#include "ui/PictureCycle.h"

static const RegisterComponent<PictureCycle> registered;

void PictureCycle::OnFrame() {
  if (pictures.empty() || frame++ % std::max(speed, 1) != 0) return;
  for (size_t i = 0; i < pictures.size(); ++i) pictures[i]->SetActive(i == shown);
  shown = (shown + 1) % pictures.size();
}
