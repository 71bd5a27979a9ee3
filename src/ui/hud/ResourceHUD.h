// The bars of gold, dust and TP, which are available on all screens. The open screens define which of them are visible,
// and which are displayed above popups (OverlayResourceBars). To delay the display of a gain, use BarHold.
#pragma once

#include <array>
#include <vector>

#include "foundation/types/Enums.h"
#include "platform/instances/Singleton.h"

namespace qorv {

class CellLayout;
class OverlayResourceBars;
class ResourceBarPanel;
class Routine;

class ResourceHUD final : public MonoSingleton<ResourceHUD> {
  QORV_TYPE(ResourceHUD, MonoSingleton<ResourceHUD>)
 public:
  void Init();
  void AddScreen(OverlayResourceBars* a_screen);
  void RemoveScreen(OverlayResourceBars* a_screen);
  void RemoveScreenWithoutUpdate(OverlayResourceBars* a_screen);
  void AdoptCurrentScreenOptions();

  void OverlayAll(bool a_overlay, bool a_fade, bool a_hide);
  void OverlayResources(bool a_overlayGold, bool a_overlayDust, bool a_overlayTP, bool a_fade, bool a_hideGold,
                        bool a_hideDust, bool a_hideTP);
  void OverlayGold(bool a_overlay, bool a_fade, bool a_hide);
  void OverlayDust(bool a_overlay, bool a_fade, bool a_hide);
  void OverlayTP(bool a_overlay, bool a_fade, bool a_hide);
  void OverlayResourceForSecs(Enums::RTYPE a_type, bool a_fadeIn, bool a_fadeOut, float a_seconds, bool a_hide);

  ResourceBarPanel* GetResourceBar(Enums::RTYPE a_type) const;
  // For tutorials only; other code uses BarHold. NONE stands for all bars.
  void LockResourceChanges(bool a_value, Enums::RTYPE a_type);
  void LockResourceChanges(bool a_lockTP, bool a_lockGold, bool a_lockDust);
  void LockResourceChangesExcept(bool a_value, Enums::RTYPE a_type);
  void ReleaseBars();  // releases all holders; call this if their gains will not arrive
  void UpdateSAFEIndicators(bool a_maxStorageUpdate, bool a_lerpValues);

  void TutorialShowResources(bool a_show);
  void TutorialShowResourceBar(Enums::RTYPE a_type, bool a_show);
  void TutorialShowResourcePlusBtn(bool a_show);
  void ShowResourcePlusBtn(bool a_show);  // ignored during a tutorial
  void SetResourcesInteractable(bool a_interactable);
  void HideForFollowCam(bool a_hide);
  void RefreshLayout();
  void ResetAfterResync();
  bool canShowDust();
  bool canShowTP();

  Enums::RTYPE TutorialOverride = Enums::RTYPE::GOLD;  // DUST or TP: a tutorial displays this bar

  bool DestroyGameObjectOnQuit() const override { return false; }
  void OnCreated() override;
  void OnEnabled() override;
  void OnFrame() override;

  // Set by the .tree file.
  Ref<ResourceBarPanel> m_mainGoldBar;
  Ref<ResourceBarPanel> m_mainDustBar;
  Ref<ResourceBarPanel> m_mainTPBar;

 private:
  std::array<Ref<ResourceBarPanel>, 3> Bars() const;
  bool IsHiddenBelow(bool (OverlayResourceBars::*a_hides)() const) const;
  void RefreshPlusBtn();
  void KeepCloseButtonFree();
  void FitDisplay();
  Routine FitDisplayCR();
  Routine OverlayForSecsCR(Enums::RTYPE a_type, bool a_fadeIn, bool a_fadeOut, float a_seconds, bool a_hide);

  // Set by the .tree file.
  Ref<CellLayout> m_gridlayoutGroup;

  bool m_initComplete = false;
  std::vector<Ref<OverlayResourceBars>> m_screens;  // the last one is on top
  bool m_overlayingGold = false;
  bool m_overlayingDust = false;
  bool m_overlayingTP = false;
  bool m_exceptGold = false;
  bool m_exceptDust = false;
  bool m_exceptTP = false;
  bool m_canShowDust = false;
  bool m_canShowTP = false;
  bool m_dustRevealed = false;
  bool m_tpRevealed = false;
  bool m_showsPlusBtn = true;
};

}  // namespace qorv
