#include "tutorial/blocking/CrystalBlocks.h"

#include "engine/routines/Routine.h"
#include "engine/screen/Button.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "platform/tasks/Runnable.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/player/CitizenData.h"
#include "tutorial/TutorialTargets.h"
#include "tutorial/blocking/NamedParts.h"
#include "ui/army/ArsenalUI.h"
#include "ui/crystals/CrystalDragger.h"
#include "ui/crystals/CrystalInventoryEntry.h"
#include "ui/crystals/CrystalInventoryPanel.h"
#include "ui/crystals/CrystalInventoryUI.h"
#include "ui/crystals/CrystalInventoryUnitPanel.h"
#include "ui/crystals/EquippedCrystalEntry.h"

namespace qorv {

QORV_DESCRIBE(BlockCrystalInteractionAction) {
  QORV_FIELDS(m_exception);
}
QORV_DESCRIBE(BlockCrystalSlotInteractionAction) {
  QORV_FIELDS(m_exceptionUnitID, m_exceptionSlotID, m_allowDrag);
}
QORV_DESCRIBE(CrystalInteractionAction) {
  QORV_FIELDS(m_slotNum, m_rarity, m_modCat, m_modType);
}

static void BlockClicks(bool a_block) {
  if (ArsenalUI* arsenal = ArsenalUI::Instance()) arsenal->SetClickBlockerActive(a_block);
}

// Blocks taps on the arsenal while a step waits for the other steps of its list. The block ends when the step starts,
// or when CanStart has not been called for half a second, for example because the tutorial was aborted.
class WaitingBlock {
 public:
  static void Hold() {
    s_until = Clock::Real() + c_patience;
    if (std::exchange(s_isHeld, true)) return;
    BlockClicks(true);
    Runnable::Run(WatchCR(), "WaitingCrystalBlock");
  }
  static void Start() {
    s_isHeld = false;
    BlockClicks(true);
  }

 private:
  static Routine WatchCR() {
    while (s_isHeld && Clock::Real() < s_until) co_await NextFrame();
    if (std::exchange(s_isHeld, false)) BlockClicks(false);
  }

  // Seconds; longer than the interval in which TutorialManager checks its queue.
  static constexpr double c_patience = 0.5;
  static inline bool s_isHeld = false;
  static inline double s_until = 0;
};

static CrystalInventoryPanel* Inventory() {
  const CrystalInventoryUI* crystals = TutorialTargets::Crystals();
  return crystals ? crystals->InventoryPanel().Get() : nullptr;
}
static CrystalInventoryUnitPanel* Units() {
  const CrystalInventoryUI* crystals = TutorialTargets::Crystals();
  return crystals ? crystals->UnitPanel().Get() : nullptr;
}

// --- BlockCrystalInteractionAction ---

BlockCrystalInteractionAction::BlockCrystalInteractionAction() = default;
BlockCrystalInteractionAction::~BlockCrystalInteractionAction() = default;

bool BlockCrystalInteractionAction::CanStart() {
  m_exceptionCrystal = FindNamed<CrystalInventoryEntry>(m_exception);
  if (!Inventory() || (!m_exception.empty() && !m_exceptionCrystal)) return false;
  WaitingBlock::Hold();
  return true;
}
void BlockCrystalInteractionAction::Start() {
  WaitingBlock::Start();
  if (const CrystalInventoryPanel* panel = Inventory()) {
    for (const auto& node : panel->Entries()) {
      if (!node->Entry) continue;
      m_draggers.SwitchOff(node->Entry->Dragger().Get());
      if (node->Entry != m_exceptionCrystal) m_buttons.SwitchOff(node->Entry->Owner().GetAllInChildren<Button>());
    }
  }
  BlockClicks(false);
}
void BlockCrystalInteractionAction::CleanUp() {
  BlockClicks(true);
  m_buttons.Restore();
  m_draggers.Restore();
  m_exceptionCrystal = nullptr;
  BlockClicks(false);
}

// --- BlockCrystalSlotInteractionAction ---

BlockCrystalSlotInteractionAction::BlockCrystalSlotInteractionAction() = default;
BlockCrystalSlotInteractionAction::~BlockCrystalSlotInteractionAction() = default;

bool BlockCrystalSlotInteractionAction::CanStart() {
  if (!Units()) return false;
  WaitingBlock::Hold();
  return true;
}
void BlockCrystalSlotInteractionAction::Block(Button* a_button) {
  a_button->SetEnabled(false);
  m_buttons.emplace_back(a_button);
}
void BlockCrystalSlotInteractionAction::Start() {
  WaitingBlock::Start();
  if (const CrystalInventoryUnitPanel* units = Units()) {
    for (const auto& node : units->Entries()) {
      const UnitAndEquippedCrystalsEntry* row = node->Entry.Get();
      if (!row) continue;
      const bool isException = row->Citizen() && row->Citizen()->TemplateID() == m_exceptionUnitID;
      if (!isException) {
        for (Button* button : row->Owner().GetAllInChildren<Button>()) {
          if (button->Enabled()) Block(button);
        }
      }
      for (const Ref<EquippedCrystalEntry>& slot : row->EquippedCrystals()) {
        if (!slot) continue;
        if (isException) {
          for (Button* button : slot->Owner().GetAllInChildren<Button>()) {
            if (!button->Enabled()) continue;
            const bool isUsable = slot->Slot() == m_exceptionSlotID;
            button->SetInteractive(isUsable);
            if (!isUsable) Block(button);
          }
        }
        if (!isException || !m_allowDrag) m_draggers.SwitchOff(slot->Dragger().Get());
      }
    }
  }
  BlockClicks(false);
}
void BlockCrystalSlotInteractionAction::CleanUp() {
  BlockClicks(true);
  for (const Ref<Button>& button : std::exchange(m_buttons, {})) {
    if (!button) continue;
    button->SetInteractive(true);
    button->SetEnabled(true);
  }
  m_draggers.Restore();
  BlockClicks(false);
}

// --- CrystalInteractionAction ---

CrystalInteractionAction::CrystalInteractionAction() = default;
CrystalInteractionAction::~CrystalInteractionAction() = default;

bool CrystalInteractionAction::CanStart() {
  m_panel = Inventory();
  const CrystalInventoryEntry* crystal = TutorialTargets::InInventory(m_slotNum, m_rarity, m_modCat, m_modType);
  m_exceptionCrystal = crystal ? crystal->Data() : nullptr;
  return m_exceptionCrystal != nullptr;
}
void CrystalInteractionAction::Start() {
  if (!m_panel) return;
  for (const auto& node : m_panel->Entries()) {
    if (!node->Entry) continue;
    m_draggers.SwitchOff(node->Entry->Dragger().Get());
    const std::vector<Button*> buttons = node->Entry->Owner().GetAllInChildren<Button>();
    if (m_exceptionCrystal == node->Data()) {
      for (Button* button : buttons) button->SetInteractive(true);
    } else {
      m_buttons.SwitchOff(buttons);
    }
  }
}
StatefulAction::ActionResult CrystalInteractionAction::CheckResult(GameInstance* /*a_game*/) {
  const CrystalInstance* selected = m_panel ? m_panel->CurrentlySelectedCrystalData() : nullptr;
  return selected && m_exceptionCrystal == selected ? Succeeded : InProgress;
}
void CrystalInteractionAction::CleanUp() {
  m_buttons.Restore();
  m_draggers.Restore();
}

}  // namespace qorv
