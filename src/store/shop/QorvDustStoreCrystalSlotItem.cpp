#include "store/shop/QorvDustStoreCrystalSlotItem.h"

#include "foundation/types/Describe.h"
#include "simulation/economy/safes/DustStoreData.h"

namespace qorv {

QORV_DESCRIBE(QorvDustStoreCrystalSlotItem) {}

QorvDustStoreCrystalSlotItem::QorvDustStoreCrystalSlotItem() = default;
QorvDustStoreCrystalSlotItem::~QorvDustStoreCrystalSlotItem() = default;

QorvDustStoreCrystalSlotItem::QorvDustStoreCrystalSlotItem(Ref<DustStoreCrystalSlotData> a_slotData,
                                                           Enums::RTYPE a_resourceType, std::string a_title)
    : m_crystalSlotData(std::move(a_slotData)), m_resourceType(a_resourceType), m_title(std::move(a_title)) {
  m_cost = Decimal(m_crystalSlotData->m_cost);
}

}  // namespace qorv
