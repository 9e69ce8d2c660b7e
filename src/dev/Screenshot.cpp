/*
 * Adds a button that draws RenderCamera into a 512 by 512 texture, copies the pixels into a second
 * texture and writes that as a PNG.
 */
#include "dev/Screenshot.h"

#include "core/Debuger.h"
#include "engine/assets/files.h"
#include "engine/render/renderers.h"
#include "engine/scene/scenes.h"

static const RegisterComponent<Screenshot> registered;

void Screenshot::OnStarted() {
  AddButton("AAAA", {0, 0}, {100, 40}, [this] { CaptureCamera(); });
}

std::shared_ptr<Texture> Screenshot::CaptureCamera() const {
  constexpr int Size = 512;
  RenderCamera->target = Texture::MakeTarget(Size, Size);
  RenderCamera->Draw();
  const std::vector<uint8_t> rows = RenderCamera->target->Read();
  const std::shared_ptr<Texture> picture = Texture::Make(Size, Size);
  picture->Write(rows);
  // The scene stands in the name twice: scene x gives DTS_x.x.png. The picture is returned even if
  // writing fails.
  const std::string file = Format("{0}/UI/DTSMap/DTS_{1}.{1}.png", Files::Data(), Scenes::Current());
  if (Files::Write(file, picture->EncodePng())) Debuger::Log("截屏了一张照片: {}", file);
  return picture;
}
