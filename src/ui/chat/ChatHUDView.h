// The chat beside the town.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class LocalizationText;

class ChatHUDView final : public Component {
  QORV_TYPE(ChatHUDView, Component)
 public:
  ChatHUDView();
  ~ChatHUDView() override;

  LocalizationText* ChatError_NotChannelMember() const;
  void InitChat();

 private:
  Ref<LocalizationText> m_ChatError_NotChannelMember;
};

}  // namespace qorv
