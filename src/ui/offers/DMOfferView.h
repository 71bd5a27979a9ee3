// Base class of the cards for a single offer on screens with several offers.
#pragma once

#include "engine/scene/Component.h"
#include "foundation/types/Enums.h"

namespace qorv {

class Animator;
class DMOfferSettings;
class DMOfferUI;
class LocalizedText;
class Picture;
class QorvCatalogStoreItem;
class SceneObject;

class DMOfferView : public Component {
  QORV_TYPE(DMOfferView, Component)
 public:
  ~DMOfferView() override;

  virtual void ItemPurchased(bool a_success) = 0;
  virtual void Init(Ref<QorvCatalogStoreItem> a_item, DMOfferUI& a_parent);
  virtual void Cleanup() {}
  virtual Enums::RARITY GetHighestRarity() const;  // of all products

  const Ref<SceneObject>& ContentParent() const { return m_contentParent; }
  const Ref<QorvCatalogStoreItem>& StoreItem() const { return m_storeItem; }

 protected:
  DMOfferView();

  // Set by the .tree file.
  Ref<Animator> m_animator;
  Ref<SceneObject> m_contentParent;
  Ref<LocalizedText> m_priceText;
  Ref<SceneObject> m_gemIcon;  // currency of the price; hidden for real money
  Ref<Picture> m_background;

  Ref<QorvCatalogStoreItem> m_storeItem;
  Ref<DMOfferUI> m_parent;
  Ref<DMOfferSettings> m_dmSettings;
};

}  // namespace qorv
