/*
 * Gives a meteor slot its title, read from the display name of its safe template.
 */
#include "store/shop/QorvDustStoreMeteorSlotItem.h"

#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/safes/SafeManager.h"

namespace qorv {

QORV_DESCRIBE(QorvDustStoreMeteorSlotItem) {}

QorvDustStoreMeteorSlotItem::QorvDustStoreMeteorSlotItem() = default;
QorvDustStoreMeteorSlotItem::~QorvDustStoreMeteorSlotItem() = default;

// A slot without a template and a template without a display name both yield an empty title.
std::string QorvDustStoreMeteorSlotItem::Title() const {
  return m_safeTemplate && m_safeTemplate->DisplayName ? m_safeTemplate->DisplayName->Text() : "";
}

}  // namespace qorv
