#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "core/jobs/SimpleIntegerIdGenerator.h"
#include "platform/base/Maths.h"
#include "platform/object/Event.h"
#include "ui/input/DpadUI.h"

struct GuiStyle;
class TovixDebugMenuButton;

/// A page of the debug menu: a title, a text and a grid of buttons, of which the first leads back.
///
///     const auto page = std::make_shared<TovixDebugMenu>("JUKEBOX");
///     page->AddButton("NEXT SONG", [jukebox = Ref(this)] { jukebox->Skip(); });
///     TovixDebugMenuManager::RegisterRootDebugMenu(page);
///
/// A root page outlives scenes, so its functions capture a Ref, never a component's this.
class TovixDebugMenu : public TovixEngine::DpadUI::IScreen {
public:
    using Action = std::function<void()>;
    using TextFunction = std::function<std::string()>;
    using DDrawInfoAreaGUI = std::function<void(Rect area, const GuiStyle& textStyle)>;
    using ButtonPtr = std::shared_ptr<TovixDebugMenuButton>;

    class IDpadUIButton : public TovixEngine::DpadUI::IElement {
    public:
        virtual TovixDebugMenu& _pMenu() const = 0;
        virtual const std::string& _pButtonId() const = 0;
        virtual void SetRect(Rect rect) = 0;

        TovixEngine::DpadUI::IScreen* _pScreen() const override { return &_pMenu(); }
        int _pDepth() const override { return 0; }
        bool _pIsVisible() const override { return true; }
        void RefreshRect() override {}
        void OnGainedFocus() override {}
        void OnLostFocus() override {}
    };

    static constexpr const char* NEW_LINE = "\n\r";
    static constexpr const char* TAB = "\t";
    static constexpr const char* DOUBLE_TAB = "\t\t";

    explicit TovixDebugMenu(std::string debugMenuName);

    /// The title, and the label of the buttons that open this page.
    std::string _debugMenuName;
    Event<TovixDebugMenu&> _onShown;
    Event<TovixDebugMenu&> _onHidden;

    // ---- buttons

    /// Nothing happens when the page has it already.
    void AddButton(const ButtonPtr& button);
    ButtonPtr AddButton(std::string buttonText, Action onPress);
    ButtonPtr AddButton(TextFunction getButtonText, Action onPress);
    ButtonPtr AddButton(std::shared_ptr<TovixDebugMenu> navigateToOnPress);
    void RemoveButton(const ButtonPtr& button);
    /// Leaves a new back button.
    void RemoveAllButtons();
    /// Without a page: the first button that opens none.
    ButtonPtr FindButtonByNavigateTo(const TovixDebugMenu* menu) const;
    const std::vector<ButtonPtr>& Buttons() const { return _debugMenuButtons; }
    std::string GenerateButtonId();

    bool _pIsSingleColumn() const { return _isSingleColumn; }
    void _pIsSingleColumn(bool isSingleColumn) { _isSingleColumn = isSingleColumn; }
    int _pColumnCount() const;
    int _pRowCount() const;

    // ---- the text

    /// Asked when the page is shown or refreshed, not in every frame.
    void AddInfoTextFunction(TextFunction textAreaFunction, bool addTextRefreshButton);
    /// Draws in place of a text.
    void AddInfoAreaFunction(DDrawInfoAreaGUI drawInfoAreaGUI) { _drawInfoAreaGUI = std::move(drawInfoAreaGUI); }
    /// What the text function answers now; empty without one.
    std::string _pInfoText() const { return _refreshTextAreaFunction ? _refreshTextAreaFunction() : std::string(); }
    /// Shown until the next refresh.
    void _pInfoText(const std::string& text);
    const std::string& ShownText() const { return _debugText; }
    virtual void RefreshText();

    // ---- showing

    bool _pIsShowing() const { return _isShowing; }
    void Show(int menuDepth);
    void Hide();
    /// Draws the page and takes its presses: once a frame, from an OnGui.
    virtual void OnGUI();
    virtual void RecalculateSizes();

    // ---- a page offers no element to a direction pad

    void OnRenderDpadUIButton(IDpadUIButton&, Rect) {}
    void OnRemoveDpadUIButton(IDpadUIButton&) {}
    int _pElementCount() const override { return 0; }
    TovixEngine::DpadUI::IElement* GetElement(int) const override { return nullptr; }
    TovixEngine::DpadUI::IElement* _pInitialFocusElement() const override { return nullptr; }
    int _pDepth() const override { return _menuDepth; }
    bool _pIsBlocking() const override { return true; }
    bool _pIsScrollingHorizontal() const override { return false; }
    bool _pIsScrollingVertical() const override { return true; }
    bool GetBlockingElementDepth(int& depth) const override;
    void OnElementGainedFocus(TovixEngine::DpadUI::IElement&) override {}
    void OnElementLostFocus(TovixEngine::DpadUI::IElement&) override {}

protected:
    virtual void OnPreShow() {}
    virtual void OnShown() {}
    virtual void OnHidden() {}
    virtual void DrawButtons();
    virtual void DrawInfoText();

    /// What the function draws lies in the content, of which the area shows a part. Dragging and the wheel scroll it.
    static void DrawScrollView(Rect area, Vec2& scrollPosition, Rect content, const Action& draw);

    std::string _debugText;
    bool _hasTextDefined = false;

private:
    static constexpr int HIDDEN_DEPTH = -1;

    void AddBackButton();
    void RecalculateButtonRect();
    void DrawFreeCells() const;

    std::vector<ButtonPtr> _debugMenuButtons;
    TovixEngine::SimpleIntegerIdGenerator _buttonIdGenerator;
    TextFunction _refreshTextAreaFunction;
    DDrawInfoAreaGUI _drawInfoAreaGUI;
    Vec2 _infoScrollPosition{0};
    Vec2 _buttonScrollPosition{0};
    Rect _textContentRect;
    Rect _buttonRect;
    bool _isShowing = false;
    bool _isSingleColumn = false;
    int _menuDepth = HIDDEN_DEPTH;
};
