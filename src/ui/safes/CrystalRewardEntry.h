// The card of a crystal that was won: face down until it is tapped, then it shows its details.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"

namespace qorv {

class CrystalAttributeData;
class CrystalInstance;

class CrystalRewardEntry final : public Component {
  QORV_TYPE(CrystalRewardEntry, Component)
 public:
  enum class DisplayState : int32_t { HIDDEN, REVEALED, REVEALED_IDLE };

  CrystalRewardEntry();
  ~CrystalRewardEntry() override;

  Event<CrystalRewardEntry*> del_ShowArtifactDetails;
  Event<> del_ArtifactRevealed;
  Event<CrystalRewardEntry*> del_CrystalViewClicked;

  void UpdateView(CrystalAttributeData* a_data, bool a_animateUpdate);
  void UpdateView(Ref<qorv::CrystalInstance> a_instance, int32_t a_emptySlotNum);
  void OnTap();
  void OnShowDetails();

  DisplayState State() const { return m_displayState; }
  qorv::CrystalInstance* CrystalInstance() const;
  const std::vector<int32_t>& RevealFX() const { return m_revealFX; }  // by rarity

 private:
  std::vector<int32_t> m_revealFX;

  DisplayState m_displayState = DisplayState::HIDDEN;
  Ref<qorv::CrystalInstance> m_crystalInstance;
};
QORV_ENUM(CrystalRewardEntry::DisplayState)

}  // namespace qorv
