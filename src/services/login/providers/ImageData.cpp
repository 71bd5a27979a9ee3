#include "services/login/providers/ImageData.h"

#include "engine/view/Texture.h"

namespace qorv {

Ref<Texture> ImageData::ToTexture2D() const {
  const bool isFromTop = Format == "ARGB_8888";
  if (RawBytes.empty() || (!isFromTop && Format != "BGRA32")) {
    Ref<Texture> texture = New<Texture>();
    if (!RawBytes.empty()) texture->Load(RawBytes);
    return texture;
  }
  Ref<Texture> texture = Texture::Make(Width, Height);
  if (!texture) return New<Texture>();
  // Despite the name "ARGB_8888", the bytes are in the order red, green, blue. The fourth byte is ignored.
  const size_t red = isFromTop ? 0 : 2;
  std::vector<Color32> pixels = texture->Pixels();
  const size_t width = static_cast<size_t>(Width);
  for (size_t i = 0; i < pixels.size() && 4 * i + 4 <= RawBytes.size(); ++i) {
    const size_t row = isFromTop ? static_cast<size_t>(Height) - 1 - i / width : i / width;
    const auto byte = [&](size_t a_index) { return static_cast<uint8_t>(RawBytes[4 * i + a_index]); };
    pixels[row * width + i % width] = Color32(byte(red), byte(1), byte(2 - red), 255);
  }
  texture->SetPixels(std::move(pixels));
  texture->Upload();
  return texture;
}

}  // namespace qorv
