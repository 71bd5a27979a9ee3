/*
 * Runs the console window: typed text narrows the list of commands, and a submitted line goes to
 * CSRCommandProcessor, whose result is added to the log. FilterCommandList and OnCommandButton
 * keep the chosen row in m_lastFilteredSingleLogEntry, and SubmitInput uses it to complete a
 * shortened command name. The log and the list of commands share one scroll view, so SetTab shows
 * one and hides the other. The history index is equal to the size of the history for a new input,
 * and the history goes to Preferences when a line is submitted.
 */
#include "ui/console/CSRCommandsView.h"

#include <algorithm>

#include "client/input/InputManager.h"
#include "console/CSR.h"
#include "engine/device/Device.h"
#include "engine/screen/Button.h"
#include "engine/screen/CellLayout.h"
#include "engine/screen/Input.h"
#include "engine/screen/Label.h"
#include "engine/screen/ScreenRect.h"
#include "engine/screen/ScrollView.h"
#include "engine/screen/Slider.h"
#include "engine/screen/TextInput.h"
#include "engine/storage/Preferences.h"
#include "foundation/text/Letters.h"
#include "foundation/text/String_Extension.h"
#include "foundation/text/Utf16.h"
#include "foundation/types/Describe.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(CSRGui) {}
QORV_DESCRIBE(CSRCommandEntry) {}
QORV_DESCRIBE(CSRCommandsView) {
  type.Implements<IQorvUIFocus>();
  QORV_FIELDS(m_logsScrollRect, m_contentLogs, m_csrLogEntryPrefab, m_contentCommands, m_csrCommandEntryPrefab,
              m_logsScrollBar, m_argInfoField, m_inputField, m_textInput, m_minButtonWidth);
  QORV_METHODS(OnSubmitButton, OnEraseButton, OnUpButton, OnDownButton, OnClearButton, OnCloseButton,
               OnCommandsTabButton, OnInputTabButton, OnInputValueChanged, OnInputEndEdit);
}

CSRCommandsView::CSRCommandsView() = default;
CSRCommandsView::~CSRCommandsView() = default;

// --- Opening and closing ---

void CSRCommandsView::OnCreated() {
  LoadHistory();
  if (InputManager* input = InputManager::Instance()) input->GiveFocus(this);
  Start(NextFrameRoutine());
}

Routine CSRCommandsView::NextFrameRoutine() {
  co_await NextFrame();  // wait for the layout
  ResizeColumns();
  if (m_inputField) m_inputField->Focus();
  CreateCommandsList();
  SetTab(m_contentCommands);
}

// Takes as many columns as m_minButtonWidth allows and then divides the width that the gaps leave.
// A width of 1000 without the scroll bar, a minimum of 300 and a spacing of 10 give 3 columns, 20
// for the gaps and cells of about 326.7.
void CSRCommandsView::ResizeColumns() {
  CellLayout* cells = m_contentCommands ? m_contentCommands->Get<CellLayout>() : nullptr;
  const ScreenRect* bar = m_logsScrollBar ? m_logsScrollBar->Owner().Rect() : nullptr;
  if (!cells || !bar || m_minButtonWidth < 1) return;
  const float width = m_contentCommands->Width() - bar->Width();
  // A window narrower than one button still gets one column, which also keeps the division by
  // columns valid.
  const int columns = std::max(1, static_cast<int>(width / static_cast<float>(m_minButtonWidth)));
  const float gaps = static_cast<float>(columns - 1) * cells->Spacing().x;
  cells->SetCellSize({(width - gaps) / static_cast<float>(columns), cells->CellSize().y});
}

void CSRCommandsView::CloseWindow() {
  ClearTransform(m_contentLogs);
  ClearTransform(m_contentCommands);
  Destroy(&Owner());
  OnClose.Raise();
}

// Destroys the rows but keeps their container. The loop goes forward by index, so it relies on
// Destroy not shortening the child list while it runs.
void CSRCommandsView::ClearTransform(const Ref<ScreenRect>& a_component) {
  if (!a_component) return;
  const SceneObject& parent = a_component->Owner();
  for (int i = 0; i < parent.ChildCount(); ++i) Destroy(parent.Child(i));
}

// --- List of commands ---

void CSRCommandsView::CreateCommandsList() {
  std::vector<CSRCommandProcessor::Entry> entries = CSRCommandProcessor::CommandMap();
  std::ranges::sort(entries, {}, &CSRCommandProcessor::Entry::key);
  for (const CSRCommandProcessor::Entry& entry : entries) CreateCommandObject(entry.command);
}

void CSRCommandsView::CreateCommandObject(const CSRCommandProcessor::Command& a_command) {
  if (!m_csrCommandEntryPrefab || !m_csrCommandEntryPrefab->Rect() || !m_contentCommands) return;
  SceneObject* object = SceneObject::Clone(*m_csrCommandEntryPrefab, &m_contentCommands->Owner());
  // FilterCommandList matches the input against this name, so it must stay the name of the
  // command.
  object->SetName(a_command.CommandName());
  object->SetLocalScale({0.95f, 0.95f, 1});
  CSRCommandEntry* entry = object->GetInChildren<CSRCommandEntry>(true);
  const std::string description = SetInfoField(a_command, entry);
  Button* button = object->GetInChildren<Button>(true);
  UIUtils::SetLabelText(&button->Owner(), "Text", a_command.CommandName());
  UIUtils::SetLabelText(&button->Owner(), "text_description", description);
  button->onClick.Add(this, [this, entry = Ref(entry)] { OnCommandButton(entry.Get()); });
}

// Cuts a leading command name, in any letter case, and then a leading colon from the description:
// for AddGold, "addgold: Gives gold" becomes ": Gives gold" and then "Gives gold". Info shows
// optional parameters in braces and drops the a_ of their names, as in "AddGold : Int32::amount,
// {Int32::bonus} : Gives gold".
std::string CSRCommandsView::SetInfoField(const CSRCommandProcessor::Command& a_command, CSRCommandEntry* a_entry) {
  const std::string name = a_command.CommandName();
  const auto without = [](const std::string& a_text, const std::string& a_start) {
    const bool starts = EqualsIgnoreCase(a_text.substr(0, a_start.size()), a_start);
    return std::string(Trim(std::string_view(a_text).substr(starts ? a_start.size() : 0)));
  };
  const std::string description = a_command.m_attribute ? a_command.m_attribute->m_description : "";
  const std::string cleaned = without(without(std::string(Trim(std::string_view(description))), name), ":");
  if (!a_entry) return cleaned;

  a_entry->Name = name;
  a_entry->Command = a_command;
  a_entry->Info = name;
  const char* separator = " : ";
  for (const ParameterInfo& parameter : a_command.m_methodInfo->Parameters()) {
    const std::string shown = parameter.name.starts_with("a_") ? parameter.name.substr(2) : parameter.name;
    const std::string text = parameter.type->Name() + "::" + shown;
    a_entry->Info += separator + (parameter.byDefault ? "{" + text + "}" : text);
    separator = ", ";
  }
  if (!cleaned.empty()) a_entry->Info += " : " + cleaned;
  return cleaned;
}

// A tap does not run the command: it puts the name into the input field, ready for arguments, and
// remembers the row for SubmitInput.
void CSRCommandsView::OnCommandButton(CSRCommandEntry* a_entry) {
  if (!a_entry) return;
  m_lastFilteredSingleLogEntry = a_entry;
  if (m_argInfoField) m_argInfoField->SetText(a_entry->Info);
  SetInput(a_entry->Name);
}

void CSRCommandsView::OnInputValueChanged(const std::string& a_input) {
  // A lone blank counts as an empty input, so the field is cleared and the history position goes
  // back to a new input.
  if (a_input.size() == 1 && IsWhiteSpace(a_input)) return OnEraseButton();
  FilterCommandList(a_input);
}

// Returns true if a_name contains the letters in this order. Equal letters in a row may match the same one, so
// "addgold" also matches "AdGold".
static bool Fits(const std::string& a_name, const std::string& a_letters) {
  // For "agd" in "addgold" the search finds a at 0, g at 3 and d at 6. Without any letters each
  // name fits, so an empty input shows the whole list.
  size_t at = 0;
  for (const char letter : a_letters) {
    at = a_name.find(letter, at);
    if (at == std::string::npos) return false;
  }
  return true;
}

// Only the first word filters the list, so typing arguments after it keeps the same rows. A single
// matching row becomes m_lastFilteredSingleLogEntry; with none or several it is null.
void CSRCommandsView::FilterCommandList(const std::string& a_input) {
  if (!m_contentCommands) return;
  const auto end = std::ranges::find_if(a_input, [](char a_letter) { return a_letter == ' ' || a_letter == '\t'; });
  const std::string letters = ToLower(std::string(a_input.begin(), end));
  // The old row is kept for comparison, so that the info text is replaced only when the chosen row
  // changes.
  const Ref<CSRCommandEntry> before = std::exchange(m_lastFilteredSingleLogEntry, nullptr);
  const SceneObject& list = m_contentCommands->Owner();
  int found = 0;
  for (int i = 0; i < list.ChildCount(); ++i) {
    SceneObject* row = list.Child(i);
    const bool fits = Fits(ToLower(row->Name()), letters);
    if (row->Active() != fits) row->SetActive(fits);
    if (fits && ++found == 1) m_lastFilteredSingleLogEntry = row->GetInChildren<CSRCommandEntry>(true);
  }
  if (found > 1) m_lastFilteredSingleLogEntry = nullptr;
  if (m_argInfoField && m_lastFilteredSingleLogEntry != before) {
    m_argInfoField->SetText(m_lastFilteredSingleLogEntry ? m_lastFilteredSingleLogEntry->Info : "");
  }
}

// --- Running a command ---

void CSRCommandsView::OnSubmitButton() {
  SubmitInput(m_inputField->Text());
  SetInput("");
}

void CSRCommandsView::OnInputEndEdit(const std::string& a_input) {
  if (!Input::Key(KeyCode::Return).held && !Input::Key(KeyCode::KeypadEnter).held) return;  // input ended by a tap
  SubmitInput(a_input);
  SetInput("");
}

// A repeated input moves to the end of the history instead of appearing twice: a, b, c followed by
// a becomes b, c, a, with the index at 3.
void CSRCommandsView::SubmitInput(const std::string& a_input) {
  if (a_input.empty()) return;
  CreateLogEntry("--> " + a_input);
  const auto last = std::ranges::find(m_commandHistory, a_input);
  if (last != m_commandHistory.end()) m_commandHistory.erase(last);
  m_commandHistory.push_back(a_input);
  m_commandHistoryIndex = static_cast<int32_t>(m_commandHistory.size());
  // Saved before the command runs, because the command may destroy this window.
  SaveHistory();

  std::string line = a_input;
  if (m_lastFilteredSingleLogEntry) {
    // With AddGold as the chosen row, "agd 100" has its blank at 3 and becomes "AddGold 100".
    // Without a blank, the min gives the length of the line, so the name replaces the whole line.
    // The history keeps the text as typed.
    const size_t blank = std::min(line.find(' '), line.size());
    const std::string& name = m_lastFilteredSingleLogEntry->Name;
    if (!EqualsIgnoreCase(line.substr(0, blank), name)) line = name + line.substr(blank);
  }
  const Ref<CSRCommandsView> self = this;
  const CSRCommandProcessor::CommandResult result = CSRCommandProcessor::ProcessCommand(line);
  if (!self) return;  // the command closed the console
  CreateLogEntry(GetResultTest(result));
  const bool isSuccess = result.m_returnType == CSRCommandProcessor::CommandResult::ReturnType::SUCCESS;
  // Holding the left Shift key keeps the current tab after a success, so several commands can be
  // run from the list. A warning or an error opens the log in either case.
  if (!isSuccess || !Input::Key(KeyCode::LeftShift).held) OnInputTabButton();
}

std::string CSRCommandsView::GetResultTest(const CSRCommandProcessor::CommandResult& a_result) {
  using enum CSRCommandProcessor::CommandResult::ReturnType;
  switch (a_result.m_returnType) {
    case SUCCESS:
      return "<color=green>[Success]</color> " + a_result.m_result;
    case WARNING:
      return "<color=yellow>[Warning]</color> " + a_result.m_result;
    case ERROR:
      return "<color=red>[Error]</color> " + a_result.m_result;
  }
  return "<color=blue>[Unknown]</color> " + a_result.m_result;
}

// --- History ---

void CSRCommandsView::LoadHistory() {
  m_commandHistory =
      String_Extension::Split(Preferences::Get(CSR_HISTORY_KEY, ""), CSR_HISTORY_DELIM, SplitOptions::DropEmpty);
  // One past the last entry, so the first step up shows the newest input.
  m_commandHistoryIndex = static_cast<int32_t>(m_commandHistory.size());
}

void CSRCommandsView::SaveHistory() const {
  std::string text;
  // Only the newest MAX_COUNT_TO_SAVE entries are stored: 25 entries start at 5, and 3 entries
  // start at 0, because the min keeps the unsigned subtraction from wrapping around.
  const size_t first = m_commandHistory.size() - std::min<size_t>(m_commandHistory.size(), MAX_COUNT_TO_SAVE);
  for (size_t i = first; i < m_commandHistory.size(); ++i) {
    text += (i > first ? CSR_HISTORY_DELIM : "") + m_commandHistory[i];
  }
  Preferences::Set(CSR_HISTORY_KEY, text);
  Preferences::Save();
}

// The clamp allows count itself, which stands for an empty new input. With 3 entries and the index
// at 3, up shows entry 2, down returns to the empty field, and another down stays there.
void CSRCommandsView::ShowHistory(int32_t a_step) {
  const auto count = static_cast<int32_t>(m_commandHistory.size());
  m_commandHistoryIndex = std::clamp(m_commandHistoryIndex + a_step, 0, count);
  SetInput(m_commandHistoryIndex < count ? m_commandHistory[m_commandHistoryIndex] : "");
  Focus();
}
void CSRCommandsView::OnUpButton() {
  ShowHistory(-1);
}
void CSRCommandsView::OnDownButton() {
  ShowHistory(1);
}

void CSRCommandsView::OnEraseButton() {
  SetInput("");
  m_commandHistoryIndex = static_cast<int32_t>(m_commandHistory.size());
  Focus();
}

void CSRCommandsView::OnClearButton() {
  // Empties only the list in memory; Preferences keep the old entries until the next SubmitInput
  // saves.
  m_commandHistory.clear();
  m_commandHistoryIndex = 0;
  ClearTransform(m_contentLogs);
  SetInput("");
  OnCommandsTabButton();
}

// --- Log ---

void CSRCommandsView::PopulateCSRLogs(const std::vector<std::string>& a_msgs) {
  for (const std::string& message : a_msgs) OnNewMessage(message);
}

// Keeps only what follows "] " and the name of the subsystem, with or without a colon, in any
// letter case. The position is found in a lower-case copy but used in the original text, so
// ToLower must not change the length.
void CSRCommandsView::OnNewMessage(const std::string& a_msg) {
  if (a_msg.empty()) return;
  std::string text = a_msg;
  for (const char* end : {" ", ": "}) {
    const std::string prefix = ToLower(std::string("] ") + CSR::SUBSYSTEM + end);
    const size_t at = ToLower(text).find(prefix);
    if (at != std::string::npos && at > 0) text = Trim(std::string_view(text).substr(at + prefix.size()));
  }
  CreateLogEntry(text);
}

SceneObject* CSRCommandsView::CreateLogEntry(const std::string& a_text) {
  if (!m_csrLogEntryPrefab || !m_csrLogEntryPrefab->Rect() || !m_contentLogs) return nullptr;
  SceneObject* entry = SceneObject::Clone(*m_csrLogEntryPrefab, &m_contentLogs->Owner());
  if (Label* label = entry->GetInChildren<Label>(true)) label->SetText(a_text);
  // Rows added in the same frame share one scroll, since the routine that is still waiting scrolls
  // for all of them.
  if (!m_scrolling.Running()) m_scrolling = Start(ScrollLogsToEnd());
  return entry;
}

// Waits a frame so that new rows can take part in the layout, and scrolls only if the log is still
// the content; otherwise the list of commands would move.
Routine CSRCommandsView::ScrollLogsToEnd() {
  co_await NextFrame();
  if (m_logsScrollRect && m_logsScrollRect->Content() == m_contentLogs) m_logsScrollRect->SetPosition({0, 0});
}

// --- Tabs and input field ---

void CSRCommandsView::OnCommandsTabButton() {
  ResizeColumns();  // the size of the window may have changed
  SetTab(m_contentCommands);
}
void CSRCommandsView::OnInputTabButton() {
  SetTab(m_contentLogs);
  if (!m_scrolling.Running()) m_scrolling = Start(ScrollLogsToEnd());
}

void CSRCommandsView::SetTab(const Ref<ScreenRect>& a_tab) {
  UIUtils::SetActive(m_contentLogs, a_tab == m_contentLogs);
  UIUtils::SetActive(m_contentCommands, a_tab == m_contentCommands);
  if (m_logsScrollRect) m_logsScrollRect->SetContent(a_tab);
  Focus();
}

// Not on phones without a mouse, because the on-screen keyboard would cover half of the console.
void CSRCommandsView::Focus() {
  const DevicePlatform platform = Device::Facts().platform;
  const bool isPhone = platform == DevicePlatform::Android || platform == DevicePlatform::IPhonePlayer;
  if (isPhone && !Input::HasMouse()) return;
  if (m_inputField && !m_inputField->Focused()) m_inputField->Focus();
}

void CSRCommandsView::SetInput(const std::string& a_text) {
  if (m_inputField) m_inputField->SetText(a_text);
}

// a_command is taken by value, because the caller's string may be gone when the routine goes on.
// The steps need separate frames: the field gets the focus, then the typed text, and only then can
// its text be copied to m_textInput.
Routine CSRCommandsView::WaitForEntry(std::string a_command) {
  co_await NextFrame();
  if (!m_inputField) co_return;
  m_inputField->Focus();
  co_await NextFrame();
  Input::Type(a_command + " ");
  co_await NextFrame();
  if (m_textInput) m_textInput->SetText(m_inputField->Text());
}

}  // namespace qorv
