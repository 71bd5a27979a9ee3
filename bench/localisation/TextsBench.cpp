// Measures reading cached texts, filling in their parameters, and changing the language while many texts are visible.
#include <benchmark/benchmark.h>

#include "foundation/text/Culture.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "localisation/MadlibBlock.h"
#include "localisation/QVLocale.h"
#include "localisation/StringTable.h"

namespace qorv {
namespace {

void AddTitle(const char* a_text) {
  const auto section = New<StringSection>("Global");
  section->Add("Title", a_text);
  StringTable::Get().Clear();
  StringTable::Get().AddStringSection(section);
}

void ReadCachedText(benchmark::State& a_state) {
  AddTitle("Hello");
  LocalizationText text("Global_Title");
  for (auto _ : a_state) {
    for (int i = 0; i < 10000; ++i) benchmark::DoNotOptimize(text.Text().data());
  }
}
BENCHMARK(ReadCachedText)->Unit(benchmark::kMicrosecond);

void FormatText(benchmark::State& a_state) {
  MadlibBlock block;
  block.AddArg("NAME", "Ann[f]");
  block.AddArg("NUM", 1200);
  const std::string text = "$NAME$ opened %t$NUM$ {safe[1]|safes} with {his[m]|her[f]|their} key";
  for (auto _ : a_state) {
    for (int i = 0; i < 10000; ++i) benchmark::DoNotOptimize(StringTable::Get().FormatString(text, block));
  }
}
BENCHMARK(FormatText)->Unit(benchmark::kMillisecond);

void SwitchLanguage(benchmark::State& a_state) {
  SceneObject* screen = SceneObject::New("Screen");
  for (int i = 0; i < 500; ++i) {
    auto* label = SceneObject::New("Label", screen)->Add<LocalizedText>();
    label->SetLocalizationText(New<LocalizationText>("Global_Title").Get());
    label->OnStarted();
  }
  bool isFrench = false;
  for (auto _ : a_state) {
    isFrench = !isFrench;
    Culture::SetCurrent(*Culture::Find(isFrench ? "fr-FR" : "en-US"));
    QVLocale::OnTextsChanged.Raise();
  }
  DestroyNow(screen);
  Culture::SetCurrent(Culture::Invariant());
}
BENCHMARK(SwitchLanguage)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace qorv
