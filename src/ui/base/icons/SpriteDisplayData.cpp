#include "ui/base/icons/SpriteDisplayData.h"

#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "serialization/ETLAttributes.h"
#include "ui/base/icons/DisplayDataLoad.h"

namespace qorv {

QORV_DESCRIBE(SpriteDisplayData) {
  type.With(New<CreateETLObjectTypeAttribute>("SpriteDisplayData"));
  QORV_FIELDS(m_uiSprite);
}

SpriteDisplayData::SpriteDisplayData() = default;
SpriteDisplayData::~SpriteDisplayData() = default;

Ref<Sprite> SpriteDisplayData::GetIcon(int32_t a_tid) {
  AssetCacher* cacher = AssetCacher::Instance();  // null while the program quits
  const Ref<SpriteDisplayData> data = cacher ? cacher->CacheAsset<SpriteDisplayData>(a_tid) : nullptr;
  return data ? data->m_uiSprite : nullptr;
}

void SpriteDisplayData::UpdateImage(const Ref<Picture>& a_image, int32_t a_tid) {
  if (a_image && !tid::IsNull(a_tid)) a_image->SetSprite(GetIcon(a_tid));
}

void SpriteDisplayData::GetIconAsync(int32_t a_tid, LoadCallback a_loadCallback) {
  LoadDisplayDataAsync<SpriteDisplayData>(a_tid, std::move(a_loadCallback));
}

Ref<Sprite> SpriteHelpers::CreateSprite(const Ref<Texture>& a_tex) {
  return Sprite::Make(a_tex);
}

}  // namespace qorv
