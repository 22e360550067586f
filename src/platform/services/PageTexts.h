#pragma once

#include <functional>
#include <string>
#include <string_view>

/// The words on the platform's own pages. They stand in the game's table of texts, under keys that begin with "PAGE_".
class PageTexts {
public:
    struct Product {
        std::string title, description;
    };

    /// For this run. Without a source, the keys are shown.
    static void UseSource(std::function<std::string(std::string_view key)> source);
    /// With the value in place of "{X}".
    static std::string Get(std::string_view key, std::string_view value = {});

    /// What the trial store says of the things that it sells, for this run. Without a source it says their ids.
    static void UseProductSource(std::function<Product(std::string_view id)> source);
    static Product Of(std::string_view productId);
};
