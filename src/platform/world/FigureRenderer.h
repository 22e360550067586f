#pragma once

#include <array>
#include <span>

#include "platform/render/Figure.h"
#include "platform/world/ModelRenderer.h"

/// Shows a person: a model whose parts hang on joints. Whoever animates it moves the joints.
class FigureRenderer final : public ModelRenderer {
public:
    enum class Hand { LEFT, RIGHT };

    /// The joints that all people have: "root", "body", "head", "armL", "armR", "legL", "legR".
    static const Figure& People();

    /// Costs little until the figure is drawn, or somebody asks for a joint.
    void SetPose(const FigurePose& pose);
    /// One matrix for each joint of People(), from the joint to the figure's object: to be written by whoever moves
    /// them in a way that no pose tells.
    std::span<Mat4> MoveJoints();

    /// The joint's matrix in the world; the object's own for a joint that does not exist.
    Mat4 JointPlace(std::string_view joint) const;
    /// The middle of the hand.
    Mat4 HandPlace(Hand hand) const;

protected:
    void Place(WorldRenderer& renderer, WorldRenderer::Id drawn, const Mat4& at) override;

private:
    const std::array<Mat4, Figure::MAX_JOINTS>& Joints() const;

    FigurePose _pose;
    /// Follow from the pose when they are needed.
    mutable std::array<Mat4, Figure::MAX_JOINTS> _joints;
    mutable bool _areJointsFresh = false;

    FIELDS(ModelRenderer)
};
