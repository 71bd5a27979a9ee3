// A picture from the native login plug-in: pixels in a named format, or the content of an image file.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/Ref.h"

namespace qorv {

class Texture;

struct ImageData {
  int32_t Width = 0;
  int32_t Height = 0;
  std::string Format;  // "ARGB_8888": top row first; "BGRA32": bottom row first; otherwise an image file
  std::string RawBytes;

  // Returns a texture with one transparent pixel if there is no valid picture.
  Ref<Texture> ToTexture2D() const;
};

}  // namespace qorv
