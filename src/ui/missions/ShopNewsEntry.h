// Newspaper entry for a limited offer, or a general link to the shop.
#pragma once

#include "engine/routines/Routine.h"
#include "ui/missions/NewspaperEntry.h"

namespace qorv {

class IItemDisplayProvider;
class Item;
class Label;
class Picture;

class ShopNewsEntry final : public NewspaperEntry {
  QORV_TYPE(ShopNewsEntry, NewspaperEntry)
 public:
  enum class EntryType : int32_t { DM, Default };

  ShopNewsEntry();
  ~ShopNewsEntry() override;

  bool Init() override;
  void OnClicked() override;
  bool SetupDMs();
  static int32_t GetOfferSDD(const IItemDisplayProvider& a_displayProvider);  // template id of a sprite; may be 0
  void UpdateTime(float a_timeRemaining);

  void OnEnabled() override;

 private:
  Routine UpdateTimeCR();

  // Set by the .tree file. Each may be null.
  ShopNewsEntry::EntryType m_type = EntryType::DM;
  Ref<Picture> m_itemImg;
  Ref<Picture> m_coverImage;
  Ref<Label> m_itemTitle;
  Ref<Label> m_timeLeft;

  Ref<Item> m_displayingItem;
  RoutineHandle m_timeCR;
};
QORV_ENUM(ShopNewsEntry::EntryType)

}  // namespace qorv
