// Template that maps a template id to an icon. SpriteDisplayData::UpdateImage(image, id) shows the icon.
#pragma once

#include <functional>

#include "engine/content/TemplateObject.h"

namespace qorv {

class Picture;
class Sprite;
class Texture;

class SpriteDisplayData final : public TemplateObject {
  QORV_TYPE(SpriteDisplayData, TemplateObject)
 public:
  // Receives null if the template cannot be loaded.
  using LoadCallback = std::function<void(SpriteDisplayData* a_data)>;

  SpriteDisplayData();
  ~SpriteDisplayData() override;

  const Ref<Sprite>& UISprite() const { return m_uiSprite; }

  static Ref<Sprite> GetIcon(int32_t a_tid);
  // The id 0 leaves the image unchanged; an unknown id clears it.
  static void UpdateImage(const Ref<Picture>& a_image, int32_t a_tid);
  // Calls the callback immediately if the template is cached.
  static void GetIconAsync(int32_t a_tid, LoadCallback a_loadCallback);

 private:
  Ref<Sprite> m_uiSprite;
};

struct SpriteHelpers {
  // Returns a sprite of the whole texture, or null if a_tex is null.
  static Ref<Sprite> CreateSprite(const Ref<Texture>& a_tex);
};

}  // namespace qorv
