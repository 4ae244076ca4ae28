/*
 * Shows the editor's messages and asks its questions in one line. Messages reach the log even if
 * there is no line. Each text goes through Show, which withdraws an open question, so another
 * message in between makes the next click ask anew.
 */
#include "devtools/editor/StatusLine.h"

#include "engine/core/Time.h"
#include "framework/core/LogManager.h"

namespace quillon {

void StatusLine::Tell(const std::string& message) {
  LogManager::Log(message);
  if (StatusLine* line = instance_->Get()) line->Show(message, White);
}

void StatusLine::Warn(const std::string& message) {
  LogManager::LogWarning(message);
  if (StatusLine* line = instance_->Get()) line->Show(message, line->WarningColor);
}

void StatusLine::Clear() {
  if (StatusLine* line = instance_->Get()) line->Show("", White);
}

bool StatusLine::Confirm(const std::string& question) {
  constexpr double secondsOfDoubleClick = 0.4;
  StatusLine* line = instance_->Get();
  if (line && line->askedAt_ && line->Words->Content() == question) {
    // Asked at 10.0 s, a click at 10.2 counts as part of a double click and leaves the question
    // open; one at 10.5 confirms it.
    if (Time::RealNow() - *line->askedAt_ < secondsOfDoubleClick) return false;
    Clear();
    return true;
  }
  Warn(question);
  // Set after Warn, whose Show has just reset it. Without a line the answer stays no.
  if (line) line->askedAt_ = Time::RealNow();
  return false;
}

/// Whoever comes back to it later clicks for the first time again.
void StatusLine::OnStep() {
  constexpr double secondsToAnswer = 8;
  if (askedAt_ && Time::RealNow() - *askedAt_ > secondsToAnswer) Clear();
}

void StatusLine::Show(const std::string& message, Color color) {
  askedAt_.reset();
  Words->SetContent(message);
  Words->SetColor(color);
}

}  // namespace quillon
