/*
 * Lets tests read the labels of a debug menu page and press a button by its label.
 */
#pragma once

#include <gtest/gtest.h>

#include <string>
#include <string_view>
#include <vector>

#include "debug/menu/TovixDebugMenuButton.h"
#include "debug/menu/TovixDebugMenuManager.h"

inline std::vector<std::string> LabelsOf(const TovixDebugMenu& page) {
    std::vector<std::string> labels;
    for (const auto& button : page.Buttons()) labels.push_back(button->_buttonText);
    return labels;
}

inline void PressButton(TovixDebugMenu& page, std::string_view label) {
    /* Goes over a copy of the list, because a press may change the page's buttons. The first
       button with the label is pressed, and later ones with the same label are ignored. */
    for (const auto& button : std::vector(page.Buttons())) {
        if (button->_buttonText == label) return button->Press();
    }
    /* Marks the test as failed but lets it go on. */
    ADD_FAILURE() << "There is no button " << label << " on " << page._debugMenuName;
}
