#include "devtools/editor/StatusLine.h"

#include "framework/core/LogManager.h"

namespace quillon {

void StatusLine::Tell(const std::string& message) {
  LogManager::Log(message);
  if (const StatusLine* line = instance_->Get()) line->Show(message, White);
}

void StatusLine::Warn(const std::string& message) {
  LogManager::LogWarning(message);
  if (const StatusLine* line = instance_->Get()) line->Show(message, line->WarningColor);
}

void StatusLine::Clear() {
  if (const StatusLine* line = instance_->Get()) line->Show("", White);
}

void StatusLine::Show(const std::string& message, Color color) const {
  Words->SetContent(message);
  Words->SetColor(color);
}

}  // namespace quillon
