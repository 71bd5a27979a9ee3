// A picture as the phone's sign-in plug-in hands it over: pixels of a named format, or the bytes of a picture file.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/Ref.h"

namespace qorv {

class Texture;

struct ImageData {
  int32_t Width = 0;
  int32_t Height = 0;
  std::string Format;  // "ARGB_8888" from the top, "BGRA32" from the bottom; any other: a file
  std::string RawBytes;

  // One clear pixel when there is nothing to show.
  Ref<Texture> ToTexture2D() const;
};

}  // namespace qorv
