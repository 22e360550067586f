#include "toolbox/geometry/LineMaths.h"

#include "toolbox/geometry/SimEqSolver.h"

bool MathHelper::SolveQuadratic(float a, float b, float c, float& r1, float& r2) {
    r1 = r2 = 0;
    const float discriminant = b * b - 4 * a * c;
    if (a == 0 || discriminant < 0) return false;
    const float root = std::sqrt(discriminant);
    r1 = (-b - root) / (a + a);
    r2 = (root - b) / (a + a);
    return true;
}

bool MathHelper::ClosestPointOnLine(Vec3 pointA, Vec3 pointB, Vec3 dirB, float& coeffB) {
    const float square = glm::dot(dirB, dirB);
    coeffB = square == 0 ? 0 : glm::dot(pointA - pointB, dirB) / square;
    return square != 0;
}

bool MathHelper::ClosestPointOnLines(Vec3 pointA, Vec3 dirA, Vec3 pointB, Vec3 dirB, float& coeffA, float& coeffB) {
    // Kept, so that only the first call allocates.
    static SimEqSolver _sClosestPointOnLinesSolver(2);
    static SimEqSolver::Equations _sClosestPointOnLinesEqs(2);

    // The way from one point to the other is at right angles to both lines.
    const auto across = [&](std::vector<float>& row, Vec3 dir) {
        row = {glm::dot(dirA, dir), -glm::dot(dirB, dir), glm::dot(pointB, dir) - glm::dot(pointA, dir)};
    };
    across(_sClosestPointOnLinesEqs[0], dirA);
    across(_sClosestPointOnLinesEqs[1], dirB);
    const std::vector<float>* solution = _sClosestPointOnLinesSolver.Solve(_sClosestPointOnLinesEqs);
    coeffA = solution ? (*solution)[0] : 0;
    coeffB = solution ? (*solution)[1] : 0;
    return solution != nullptr;
}
