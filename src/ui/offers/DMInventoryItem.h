// A row on DMOfferUISingle for a purchased item that can be opened.
#pragma once

#include <functional>

#include "engine/scene/Component.h"

namespace qorv {

class Label;
class Picture;
class StorageItem;

class DMInventoryItem final : public Component {
  QORV_TYPE(DMInventoryItem, Component)
 public:
  DMInventoryItem();
  ~DMInventoryItem() override;

  void Init(Ref<StorageItem> a_item, std::function<void(DMInventoryItem&)> a_onCollectCallback);
  const Ref<StorageItem>& Item() const { return m_item; }
  void OnCollectButtonClicked();

 private:
  // Set by the .tree file.
  Ref<Label> m_labelText;
  Ref<Picture> m_itemImg;
  Ref<Picture> m_backgroundImage;
  Ref<Picture> m_gradientImage;

  Ref<StorageItem> m_item;
  std::function<void(DMInventoryItem&)> m_onCollectCallback;
};

}  // namespace qorv
