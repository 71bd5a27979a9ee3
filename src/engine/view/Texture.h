// A picture for materials and screens. Its pixels can be read and written without a window; the window keeps a copy of
// its own, made anew after each Upload().
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/content/Asset.h"
#include "engine/view/Color32.h"

namespace qorv {

// What lies beyond the picture's edges: its border pixels, or the picture again.
enum class TextureEdges { Clamp, Repeat };
QORV_ENUM(TextureEdges)

class Texture : public Asset {
  QORV_TYPE(Texture, Asset)
 public:
  static constexpr int c_maxSide = 4096;

  Texture() = default;  // one clear pixel
  // None when a side is below 1 or above the limit. All pixels are clear.
  static Ref<Texture> Make(int a_width, int a_height);
  // From the bytes of a PNG or JPEG file. They may come from anywhere: whatever is wrong with them is logged and gives
  // none.
  static Ref<Texture> Decode(std::string_view a_file, std::string a_name = "");
  // The same of a file that was checked before. It is unpacked when its pixels are asked for: most pictures of the
  // content are never looked at in one run. Damaged ones stay clear.
  static Ref<Texture> DecodeLater(std::string a_file, std::string a_name);
  bool IsWhole() const;
  // There is a window: from here on such pictures are unpacked in the background, before they are drawn.
  static void ExpectDrawing();

  int Width() const { return m_width; }
  int Height() const { return m_height; }

  // Replaces size and pixels by those of a PNG or JPEG file; false: nothing changed.
  bool Load(std::string_view a_file);

  // Row by row, the LOWEST row first. Throws std::logic_error once the copy was dropped.
  const std::vector<Color32>& Pixels() const;
  // Exactly one for each pixel; shown after the next Upload().
  void SetPixels(std::vector<Color32> a_pixels);
  void Upload() { ++m_change; }
  // Frees the pixels after the next drawing; the picture can still be shown.
  void DropCopy();
  bool IsReadable() const { return m_readable; }
  std::string ToPng() const;

  TextureEdges Edges() const { return m_edges; }
  void SetEdges(TextureEdges a_edges) { m_edges = a_edges; }

  size_t MemoryUsed() const override;

  // For the window. The number rises when its copy is out of date; the pixels are none once they were freed.
  uint32_t Change() const { return m_change; }
  const std::vector<Color32>& PixelsToDraw() const;

 protected:
  friend class DroppedCopies;
  void FreeCopy();
  void Unpack() const;

  struct Packed;

  int m_width = 1;
  int m_height = 1;
  mutable std::vector<Color32> m_pixels{Color32()};
  mutable std::shared_ptr<const Packed> m_packed;  // while nobody has asked for the pixels
  TextureEdges m_edges = TextureEdges::Repeat;
  uint32_t m_change = 1;
  bool m_readable = true;
};

// A picture that a camera draws. It keeps what was drawn last while the camera is off; it has no pixels to read.
// Screens and the camera that they show name the same file: {"width": 512, "height": 512} in "Models.camerapicture".
class CameraPicture final : public Texture {
  QORV_TYPE(CameraPicture, Texture)
 public:
  CameraPicture();
  static Ref<CameraPicture> Make(int a_width, int a_height);

  // With depth of 24 bits. Made when it is first drawn into.
  void SetSize(int a_width, int a_height);
  // Gives the memory back; what was drawn is lost.
  void Release();
};

}  // namespace qorv
