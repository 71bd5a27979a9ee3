// Base class of the entries in NewspaperUI. Each entry takes its news from the player data, and opens the related
// screen when it is tapped.
#pragma once

#include <functional>
#include <string>

#include "engine/scene/Component.h"

namespace qorv {

class NewspaperEntry : public Component {
  QORV_TYPE(NewspaperEntry, Component)
 public:
  ~NewspaperEntry() override;

  // Fills in the entry. Returns false if there is no news of this kind.
  virtual bool Init() = 0;
  virtual void OnClicked() = 0;

  std::function<void(const std::string& a_source)> ClosePanel;
  // Called when the entry's news may be outdated.
  std::function<void(NewspaperEntry* a_entry)> RefreshPanel;

 protected:
  NewspaperEntry();
  // Without news, the card does not react to taps. It does not become grey.
  void SetTappable(bool a_isTappable);
};

}  // namespace qorv
