// The content of the tags on the shop's cards: one entry for each TagType, and a pair of tags for each banner that the
// catalog can name. Loaded from the content and referenced by QorvShopUI.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/content/TemplateObject.h"
#include "foundation/types/Enums.h"

namespace qorv {

class LocalizationText;
class Sprite;

class TagData final : public TemplateObject {
  QORV_TYPE(TagData, TemplateObject)
 public:
  struct TagInfo {
    QORV_STRUCT(TagInfo)
    Enums::TagType m_type = Enums::TagType::None;
    Ref<Sprite> m_icon;
    Ref<LocalizationText> m_title;
  };
  struct ShopBundleTagInfo {
    QORV_STRUCT(ShopBundleTagInfo)
    int32_t m_bundleTagUITID = 0;  // 0: no tag on this side
    std::string m_textKey;
    int32_t m_amount = 0;

    Ref<LocalizationText> Text;  // set by InitializeBundleTagText
  };
  struct ShopBundleGroup {
    QORV_STRUCT(ShopBundleGroup)
    std::string m_shopBanner;
    ShopBundleTagInfo m_leftTagInfo;
    ShopBundleTagInfo m_rightTagInfo;
  };
  struct ShopBundleTagStringEntry {
    QORV_STRUCT(ShopBundleTagStringEntry)
    std::string m_key;
    Ref<LocalizationText> m_text;
  };

  TagData();
  ~TagData() override;

  // Each returns the first match, or null.
  const TagInfo* GetTagInfo(Enums::TagType a_type) const;
  const ShopBundleGroup* GetShopBundleTagGroup(std::string_view a_banner);  // also sets the texts

 private:
  void InitializeBundleTagText(ShopBundleTagInfo& a_info) const;

  std::vector<TagInfo> m_tagInfos;
  std::vector<ShopBundleGroup> m_shopBundleGroups;
  std::vector<ShopBundleTagStringEntry> m_shopBundleStringEntries;
};

}  // namespace qorv
