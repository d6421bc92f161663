import { afterEach, expect, test, vi } from "vitest";
import { EnRoute } from "./enRoute";

afterEach(() => void vi.useRealTimers());

test("a value just sent holds until replication brings it back, or a later one from elsewhere", () => {
  const enRoute = new EnRoute<string>();
  expect(enRoute.actuelle("a")).toBe("a");
  enRoute.noter("a", "b");
  enRoute.noter("a", "c");
  // The store still holds the first, then the second.
  expect([enRoute.actuelle("a"), enRoute.actuelle("b")]).toEqual(["c", "c"]);
  expect(enRoute.actuelle("autre")).toBe("autre");
  expect(enRoute.actuelle("a")).toBe("a");
});

test("a value that never comes back is given up: somebody may have put the older one in its place", () => {
  vi.useFakeTimers({ toFake: ["performance"] });
  const enRoute = new EnRoute<string>();
  enRoute.noter("a", "b");
  vi.advanceTimersByTime(29_000);
  expect(enRoute.actuelle("a")).toBe("b");
  vi.advanceTimersByTime(2_000);
  expect(enRoute.actuelle("a")).toBe("a");
});
