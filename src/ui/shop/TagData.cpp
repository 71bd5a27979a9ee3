#include "ui/shop/TagData.h"

#include <algorithm>

#include "engine/view/Sprite.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(TagData::TagInfo) {
  type.In<TagData>();
  QORV_FIELDS(m_type, m_icon, m_title);
}
QORV_DESCRIBE_STRUCT(TagData::ShopBundleTagInfo) {
  type.In<TagData>();
  QORV_FIELDS(m_bundleTagUITID, m_textKey, m_amount);
}
QORV_DESCRIBE_STRUCT(TagData::ShopBundleGroup) {
  type.In<TagData>();
  QORV_FIELDS(m_shopBanner, m_leftTagInfo, m_rightTagInfo);
}
QORV_DESCRIBE_STRUCT(TagData::ShopBundleTagStringEntry) {
  type.In<TagData>();
  QORV_FIELDS(m_key, m_text);
}
QORV_DESCRIBE(TagData) {
  QORV_FIELDS(m_tagInfos, m_shopBundleGroups, m_shopBundleStringEntries);
}

TagData::TagData() = default;
TagData::~TagData() = default;

const TagData::TagInfo* TagData::GetTagInfo(Enums::TagType a_type) const {
  const auto found = std::ranges::find(m_tagInfos, a_type, &TagInfo::m_type);
  return found == m_tagInfos.end() ? nullptr : &*found;
}

const TagData::ShopBundleGroup* TagData::GetShopBundleTagGroup(std::string_view a_banner) {
  const auto found = std::ranges::find(m_shopBundleGroups, a_banner, &ShopBundleGroup::m_shopBanner);
  if (found == m_shopBundleGroups.end()) return nullptr;
  InitializeBundleTagText(found->m_leftTagInfo);
  InitializeBundleTagText(found->m_rightTagInfo);
  return &*found;
}

void TagData::InitializeBundleTagText(ShopBundleTagInfo& a_info) const {
  const auto found = std::ranges::find(m_shopBundleStringEntries, a_info.m_textKey, &ShopBundleTagStringEntry::m_key);
  a_info.Text = found == m_shopBundleStringEntries.end() ? nullptr : found->m_text;
}

}  // namespace qorv
