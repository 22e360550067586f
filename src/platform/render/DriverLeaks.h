#pragma once

/// The graphics driver leaves a little memory behind when it goes, and is unloaded before leaks are counted, so that
/// nobody could tell them from ours. In sanitized builds this keeps the present driver loaded, and its leaks are passed
/// over.
void KeepDriverLoaded();
