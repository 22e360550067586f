#pragma once

#include <map>
#include <string>
#include <vector>

#include "platform/base/Colour.h"
#include "platform/object/DataAsset.h"
#include "platform/ui/Sprite.h"
#include "platform/ui/UiPart.h"

class Graphic;
class Control;
class Image;

/// The colours of words and signs on button faces, by the last word of the face's name: "oat" for "button oat" and
/// "round oat".
class ButtonWords final : public DataAsset {
public:
    std::map<std::string, Colour> of;
    FIELDS(DataAsset, of)
};

/// Gives all that stands on a button the colours that go with its face, also when somebody changes that picture: words
/// and signs by the asset "button-words", price tags the sprite "tag oat" for the face "button oat". Pictures give a
/// little under the finger, and a press that the button does not respond to shakes it.
class ButtonLook final : public UiPart {
public:
    /// A locked button does not respond, and wears the face that tells so, whatever picture it is given meanwhile.
    static void SetLocked(Control& button, bool isLocked);

    void OnEnable() override;
    void OnDisable() override;
    void OnLateUpdate() override;
    void OnPointerClick(const PointerEvent& event) override;

private:
    void SetCovered(bool isCovered);
    void Follow();
    void CoverFace(Image& face);
    void Squash();
    Routine Shake();
    void SetShift(float shift);

    std::vector<Ref<Graphic>> _words;
    std::vector<Ref<Image>> _tags;
    std::vector<Ref<SceneObject>> _pictures;
    Sprite _seen;
    bool _isCovered = false;
    /// What the button wears otherwise.
    Sprite _coveredFace;
    /// How far it is to the right of its place.
    float _shift = 0;
    float _squash = 0;

    FIELDS(UiPart, _words, _tags, _pictures)
};
