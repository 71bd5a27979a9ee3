// Combines many pictures into one, at half their size, in rows.
#pragma once

#include <vector>

#include "engine/view/PictureFile.h"

namespace qorv {

class ContactSheet {
 public:
  void Add(const PixelRows& a_picture);
  PixelRows Make() const;

 private:
  std::vector<PixelRows> m_pictures;  // all of the same size
};

}  // namespace qorv
