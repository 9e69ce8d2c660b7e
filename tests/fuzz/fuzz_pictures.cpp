// Pictures and sounds of notices and bundles. They tell by themselves what they are.
#include "engine/audio/audio.h"
#include "engine/render/texture.h"
#include "tests/fuzz/Client.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  StartClient();
  const std::span bytes(data, size);
  Texture::Decode(bytes);
  if (const std::shared_ptr<Sound> sound = Sound::Decode(bytes)) sound->Samples();
  return 0;
}
