#pragma once

#include <string>
#include <vector>

#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {

struct TextSetterConfig {
  std::string TranslationTag;
  std::string DefaultValue;  // used if there is no translation

  void Describe(Platform::Fields& fields);
};

// Shows a text for each state. A text with parameters appears when `SetText` is called after the
// state was set.
class MultiSwitchText : public BasicMultiSwitch {
 public:
  void SetText(TextSetter::Parameters parameters) const;
  const std::vector<TextSetterConfig>& TextConfigs() const { return _texts; }

  void Describe(Platform::Fields& fields) override;

 protected:
  void SetStateInternal(int oldValue, int newValue, Mode animationMode) override;

 private:
  Platform::Handle<TextSetter> _textSetter;
  std::vector<TextSetterConfig> _texts;
};

}  // namespace Brannick::Ui
