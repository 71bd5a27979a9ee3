// A list of tips with title and description.
#pragma once

#include <vector>

#include "engine/content/TemplateObject.h"

namespace qorv {

// The declaration is enough for this header because the constructor and destructor of TipInfo are
// defined in the .cpp file.
class LocalizationText;

class TipData final : public TemplateObject {
  QORV_TYPE(TipData, TemplateObject)
 public:
  class TipInfo final : public Object {
    QORV_TYPE(TipInfo, Object)
   public:
    TipInfo();
    ~TipInfo() override;

    const Ref<LocalizationText>& TitleText() const { return m_titleText; }
    const Ref<LocalizationText>& DescriptionText() const { return m_descriptionText; }

   private:
    Ref<LocalizationText> m_titleText;
    Ref<LocalizationText> m_descriptionText;
  };

  // The list belongs to this object. Copy the Ref of a tip to keep it for longer.
  const std::vector<Ref<TipInfo>>& TipInfos() const { return m_tipInfos; }

 private:
  std::vector<Ref<TipInfo>> m_tipInfos;
};

}  // namespace qorv
