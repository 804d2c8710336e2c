#!/usr/bin/python3
"""balls.py OUT [NAME...]: makes pattern and solid of all balls, or only of these, skins/looks.json, and pictures of trails."""
import json
import os
import sys

from sphere import *
from trails import TRAILS

HERE = os.path.dirname(os.path.abspath(__file__))
S = {}
INK = "2A1B4A"


def skin(
    id,
    name,
    paints,
    mesh="ball",
    gloss=None,
    glow=(0, 0, 0, 0),
    soft=(0, 0, 0, 0),
    relief=(0, 0, 0, 0),
    depth=0,
    clear=0,
    through=0,
    sheen=0,
    rim=0.55,
    burn=0.93,
    drift=(0, 0),
    swell=0,
    flutter=(0, 0),
    blur=0,
    squash=1.0,
    pose=(20, 0, 0),
    turns="free",
    splat=None,
    trail="ribbon",
    tc=None,
):
    P = []
    for p in paints:
        f = 0.5 if gloss is None else gloss
        if isinstance(p, tuple):
            p, f = p
        P.append(
            (
                [{"theme": -1, "band": -2, "lighter": -3, "darker": -4}[p.split()[0]]]
                + ([float(p.split()[1])] if " " in p else [0])
                + [0]
                if p.split()[0] in ("theme", "band", "lighter", "darker")
                else hx(p)
            )
            + [f]
        )
    while len(P) < 6:
        P.append([1, 1, 1, 0.5])
    rows = P + [glow, soft, relief, [depth, clear, through, sheen], [rim, burn, *drift], [swell, *flutter, blur]]
    S[id] = dict(
        name=name,
        paints=[p if isinstance(p, str) else p[0] for p in paints],
        gloss=[0.5 if gloss is None and isinstance(p, str) else gloss if isinstance(p, str) else p[1] for p in paints],
        mesh=mesh,
        rows=rows,
        glow=glow,
        soft=soft,
        relief=relief,
        depth=depth,
        clear=clear,
        through=through,
        sheen=sheen,
        rim=rim,
        burn=burn,
        drift=drift,
        swell=swell,
        flutter=flutter,
        blur=blur,
        squash=squash,
        pose=pose,
        turns=turns,
        splat=splat,
        trail=trail,
        tc=tc,
    )


only = sys.argv[2:]


def want(n):
    return not only or n in only


# 0-13
if want("sunny"):
    save("sunny", sh(band((0, 1, 0), 0.1607)))
skin(0, "sunny", ["theme", "band"], pose=(-23, 0, 29))

if want("mint-drop"):
    k = 3.2
    th = TH * k
    best = np.full(N * N, 9.0)
    for n in range(-1, 5):
        t = (PH + 2 * PI * n) / (2 * PI) * PI / k * 1.0
        # one line from pole to pole: the angle from the top grows by pi/k in each turn
        sl = 1 / np.sqrt(1 + (1 / (2 * k * np.maximum(np.sin(TH), 0.12))) ** 2)
        d = abs(TH - t) * sl
        d = np.where(
            (t < 0.30) | (t > PI - 0.30), np.maximum(d, 0) + np.maximum(0.30 - t, t - PI + 0.30).clip(0) * 1.0, d
        )
        best = np.minimum(best, d)
    w = 0.085 * np.clip(np.sin(TH) * 1.6, 0.45, 1)
    save("mint-drop", sh(w - best))
skin(
    1,
    "mint-drop",
    ["3FDDAA", "FFFFFF"],
    relief=(0.02, 0, 0, 0),
    through=0.25,
    pose=(-36, 20, -22),
    splat=["C4FFE6", "FFFFFF"],
)

if want("cherry-pop"):
    save("cherry-pop", sh(uni(*[disc(c, 0.17) for c in fib(24, 0.6)])))
skin(
    2,
    "cherry-pop",
    ["F5173F", "FFFFFF"],
    relief=(0.02, 0, 0, 0),
    through=0.35,
    pose=(12, 40, -12),
    splat=["FF3D5E", "FFFFFF"],
    trail="bubbles",
)

if want("beach-day"):
    L = np.sin(TH)
    w = lambda i: (PI / 6 - abs((PH - i * PI / 3 + PI) % (2 * PI) - PI)) * L
    cap = uni(disc((0, 1, 0), 0.20), disc((0, -1, 0), 0.20))
    save("beach-day", sh(w(0)), sh(w(2)), sh(w(4)), sh(cap))
skin(
    4,
    "beach-day",
    ["FFFFFF", "FF4D63", "FFC928", "22A9F5", "FFFFFF"],
    relief=(0.012, 0.012, 0.012, 0.03),
    pose=(-38, 44, -20),
    splat=["FF5D7E", "FFFFFF"],
    squash=1.1,
)

if want("blueberry"):
    up = flat((0, 1, 0))
    dn = flat((0, -1, 0))
    uv = tuple(np.where(Y > 0, p, q) for p, q in zip(up, dn))
    c = uni(poly(uv, star(5, 0.56, 0.31), 0.05))
    hole = poly(uv, star(5, 0.25, 0.165), 0.03)
    save("blueberry", sh(c), sh(hole), np.clip(0.5 + 0.35 * noise(2.6, 3) + 0.25 * Y, 0, 1), bits=(8, 8, 6, 8))
skin(
    5,
    "blueberry",
    ["3B49C8", "93A4F2", "20246E", "lighter .5"],
    gloss=0.12,
    soft=(0, 0, 0.5, 0),
    relief=(0.05, -0.05, 0, 0),
    rim=0.75,
    pose=(-42, 10, -18),
    splat=["4353D9", "93A4F2"],
)

if want("watermelon"):
    s = abs(((PH * 8 / (2 * PI) + 0.07 * np.sin(TH * 8) + 0.035 * np.sin(TH * 19))) % 1 - 0.5)
    d = (s - 0.30) * 2 * PI / 8 * np.maximum(np.sin(TH), 0.05) * 0.9
    cut = lambda w, o: smin(w - abs(np.arcsin(np.clip(Q @ D(90, 0), -1, 1))), (1.20 + o) - abs(TH - PI / 2), 0.2)
    cut = lambda o: smin(
        (0.62 + o) * np.maximum(np.cos((TH - PI / 2) * 0.98), 0) ** 0.62 - abs(np.arctan2(X, -Z)) * np.sin(TH),
        1.32 + o * 0.6 - abs(TH - PI / 2),
        0.12,
    )
    seeds = []
    for lon, lat in [(0, 30), (-16, 10), (16, 10), (0, -10), (-16, -30), (16, -30), (0, 50), (0, -48)]:
        u, v = flat(D(lon * 0.95, lat))
        seeds.append(np.minimum(0.062 - np.hypot(u * 1.35, v * 0.85 - np.minimum(v, 0) * 0), 9))
    save("watermelon", sh(d), sh(cut(0.0)), sh(cut(-0.10)), sh(uni(*seeds)))
skin(
    6,
    "watermelon",
    ["0F8F4C", "6FDF58", "E9FBC0", "FF4468", "3A1330"],
    relief=(0, -0.02, -0.03, 0.03),
    through=0.12,
    pose=(12, -38, -16),
    splat=["FF5674", "3A1330"],
)

if want("checkers"):
    n = 5
    a = np.abs((PH * n / PI) % 1 - 0.5)
    b = np.abs(((TH - PI / 2) * n / PI * 1.0 + 0.5) % 1 - 0.5)
    dx = (0.5 - a) * PI / n * np.sin(TH)
    dy = (0.5 - b) * PI / n
    sg = np.where((np.floor(PH * n / PI) + np.floor((TH - PI / 2) * n / PI + 0.5)) % 2 == 0, 1, -1)
    save("checkers", sh(sg * np.minimum(dx, dy)))
skin(7, "checkers", ["FFFFFF", "2B2148"], blur=0.5, sheen=0.0, pose=(26, 18, -20), splat=["2B2148", "FFFFFF"])

if want("bubble-gum"):
    r = np.random.RandomState(3)
    c = fib(17, 1.0)
    z = []
    z2 = []
    for i, p in enumerate(c):
        R = r.uniform(0.09, 0.24)
        z.append(R - ang(p))
        z2.append(disc(unit(p + np.array([-0.10, 0.14, 0]) * R * 2.4), R * 0.34))
    save("bubble-gum", sh(uni(*z)), sh(uni(*z2)), np.clip(0.5 + 0.5 * noise(2.2, 8), 0, 1), bits=(8, 8, 6, 8))
skin(
    8,
    "bubble-gum",
    ["FF5FB0", "FF9AD0", "FFFFFF", "lighter .6"],
    soft=(0, 0, 0.5, 0),
    relief=(0, 0, 0, 0),
    depth=0.16,
    clear=0.38,
    through=0.75,
    sheen=0.12,
    rim=0.7,
    squash=1.7,
    pose=(10, 0, 0),
    splat=["FF7CC0", "FFD0EA"],
    trail="thread",
)

if want("paper-moon"):
    uv = flat(D(-4, 2), -24)
    m = smin(circ(uv, 0, 0, 0.62), -circ(uv, 0.27, 0.06, 0.50), 0.05)
    st = [(30, 20, 0.17), (42, -24, 0.125), (10, -54, 0.12), (150, 24, 0.19), (205, -22, 0.15)]
    save(
        "paper-moon",
        sh(m),
        sh(uni(*[poly(flat(D(a, b), i * 23), star(5, r * 0.92, r * 0.48), 0.02) for i, (a, b, r) in enumerate(st)])),
        np.clip(0.5 + 0.5 * noise(2.0, 5), 0, 1),
        bits=(8, 8, 6, 8),
    )
skin(
    9,
    "paper-moon",
    ["4A25B8", "FFF1C9", "FFD65A", "lighter .5"],
    gloss=0.35,
    soft=(0, 0, 0.5, 0),
    relief=(0.045, 0.03, 0, 0),
    pose=(20, 2, 0),
    splat=["6A44DC", "FFF1C9"],
    trail="stars",
)

if want("paint-pot"):
    r = np.random.RandomState(11)

    def drips(l0, l1, low, seed):
        r = np.random.RandomState(seed)
        mid = (l0 + l1) / 2
        cap = smin(
            0.62 + 0.06 * np.sin(PH * 3 + seed) - TH,
            ((l1 - l0) / 2 * PI / 180 - abs((PH - np.radians(mid) + PI) % (2 * PI) - PI)) * np.sin(TH) + 0.03,
            0.10,
        )
        o = cap
        for k, l in enumerate(low):
            lon = l0 + (l1 - l0) * (k + 0.5) / len(low)
            w = r.uniform(0.085, 0.125)
            o = smax(o, path([D(lon, 68), D(lon, 40), D(lon, l)], w * 0.9, w * 1.12), 0.11)
        return o

    save(
        "paint-pot",
        sh(drips(-62, 34, [10, -22, 22], 1)),
        sh(drips(28, 120, [-12, 18, -2], 2)),
        sh(drips(114, 206, [8, -26, 14], 3)),
        sh(drips(200, 304, [-8, 20, -20], 4)),
    )
skin(
    10,
    "paint-pot",
    ["FFFFFF", "FF4D76", "FFBE1F", "1FC7B6", "7D4CFF"],
    relief=(0.07, 0.07, 0.07, 0.07),
    pose=(-14, -8, -12),
    splat="ring",
    trail="drops",
)

if want("kiwi"):
    up = flat((0, 1, 0))
    dn = flat((0, -1, 0))
    uv = tuple(np.where(Y > 0, p, q) for p, q in zip(up, dn))
    th = np.where(Y > 0, TH, PI - TH)
    rr = np.hypot(*uv)
    an = np.arctan2(uv[0], uv[1])
    a0 = np.arccos(0.62)
    rays = np.clip(0.5 + (0.40 + 0.13 * np.cos(an * 14) - rr) * 2.6, 0, 1)
    sd = []
    n = 14
    for i in range(n):
        t = i * 2 * PI / n
        u, v = uv
        x = u * np.cos(t) - v * np.sin(t)
        y = u * np.sin(t) + v * np.cos(t)
        sd.append(0.058 - np.hypot(x * 1.2, (y - 0.50 - 0.03 * (i % 2)) * 0.62))
    save("kiwi", sh(a0 - 0.045 - th), sh(a0 - 0.10 - th), rays, sh(uni(*sd)))
if want("kiwi-mesh") or want("kiwi"):
    h = 0.62
    a0 = np.arccos(h)
    t = np.linspace(PI - a0 - 0.07, a0 + 0.07, 12)
    s0 = np.sin(a0)
    e = [(s0, h + 0.03), (s0 - 0.035, h + 0.004), (s0 - 0.07, h), (0.35, h), (0, h)]
    lathe([(r, -y) for r, y in e[::-1]] + [(np.sin(x), np.cos(x)) for x in t] + e, 36).save("kiwi")

skin(
    11,
    "kiwi",
    ["9C6A3C", "D7E88A", "7FD420", "F3FBC4", "2E2233"],
    mesh="kiwi",
    gloss=0.5,
    soft=(0, 0, 0.5, 0),
    relief=(0, 0, 0, 0.02),
    rim=0.5,
    pose=(-56, 0, -16),
    splat=["8EDB34", "F3FBC4"],
)
S[11]["rows"][0][3] = 0.05
S[11]["gloss"][0] = 0.05

if want("disco") or want("disco-mesh"):
    m = Mesh()
    R = 11
    r = np.random.RandomState(4)
    for i in range(R):
        t0, t1 = PI * i / R, PI * (i + 1) / R
        tm = (t0 + t1) / 2
        n = max(5, int(round(2 * PI * np.sin(tm) / (PI / R))))
        off = r.uniform(0, 1)
        for j in range(n):
            a0, a1 = 2 * PI * (j + off) / n, 2 * PI * (j + 1 + off) / n
            am = (a0 + a1) / 2
            f = lambda t, a: np.array([np.sin(t) * np.sin(a), np.cos(t), -np.sin(t) * np.cos(a)])
            P = np.array([f(t0, a0), f(t0, a1), f(t1, a0), f(t1, a1)])
            c = P.mean(0)
            nn = unit(unit(c) + r.normal(size=3) * 0.075)
            Q4 = c + (P - c) * 0.90
            pa = r.choice([1, 1, 1, 1, 2, 3, 4, 5])
            Q4 = Q4 / np.linalg.norm(c) * 1.0
            m.add(Q4, np.tile(nn, (4, 1)), np.tile(unit(c), (4, 1)), [[0, 1, 2], [1, 3, 2]], paint=pa)
    cubesphere(5, m=m, f=lambda q: q * 0.965, paint=6)
    m.save("disco")
skin(
    12,
    "disco",
    [("E4E6FA", 0.95), ("FF9AD8", 0.95), ("8DE6FF", 0.95), ("C3A6FF", 0.95), ("FFF0B0", 0.95), ("5B4F9E", 0.3)],
    mesh="disco",
    sheen=0.35,
    rim=0.3,
    pose=(16, 10, -14),
    splat=["D9DCF6", "FF9AD8"],
    trail="lights",
    squash=0.7,
)

if want("lava-lamp"):
    b1 = smax(disc(D(-18, 30), 0.58), disc(D(-4, 0), 0.30), 0.5)
    b1 = smax(b1, disc(D(168, -18), 0.46), 0.2)
    b2 = disc(D(28, -34), 0.40)
    b2 = smax(b2, disc(D(200, 34), 0.36), 0.2)
    a = uni(b1, b2)
    save("lava-lamp", sh(a), np.clip(0.5 + (a - 0.22) * 2.2, 0, 1))
skin(
    13,
    "lava-lamp",
    ["FFC2F0", "FF5A12", "FFC83A"],
    soft=(0, 0.5, 0, 0),
    depth=0.22,
    clear=0.60,
    through=0.5,
    rim=0.8,
    glow=(0.35, 0.55, 0, 0),
    drift=(0.10, 0.9),
    pose=(6, 0, 0),
    splat=["FF7A1E", "FFC83A"],
    squash=1.2,
)

# 3, 14-27
if want("bumble"):
    st = uni(band((0, 1, 0), 0.125, -0.42), band((0, 1, 0), 0.12, -0.93), np.minimum(band((0, 1, 0), 0.13, 0.98), 9))
    eyes = []
    hi = []
    ck = []
    for s in (-1, 1):
        uv = flat(D(s * 24, 3))
        eyes.append(0.165 - np.hypot(uv[0] * 1.28, uv[1]) * 1.0)
        hi.append(circ(uv, -0.030, 0.060, 0.050))
        ck.append(circ(flat(D(s * 46, -7)), 0, 0, 0.10))
    save("bumble", sh(st), sh(uni(*eyes)), sh(uni(*hi)), sh(uni(*ck)))
if want("bumble") or want("m"):
    m = cubesphere(9)
    for s in (-1, 1):
        blade(
            m,
            lambda t: np.stack([s * (0.22 + 0.86 * t), 0.70 + 0.62 * t - 0.16 * t * t, 0.46 + 0.16 * t], -1),
            leafw(0.33, 0.62),
            leafw(0.10, 0.55),
            [0, 0.25, -1],
            ring=8,
            steps=14,
            paint=6,
            flut=lambda t: t * t,
        )
    m.save("bumble")
skin(
    3,
    "bumble",
    ["FFC31F", "2C1C46", "2C1C46", "FFFFFF", "FF8F6A"],
    mesh="bumble",
    relief=(0.015, 0.02, 0, 0),
    flutter=(0.16, 34.0),
    burn=0.4,
    turns="upright",
    pose=(20, -10, 0),
    splat=["FFC31F", "2C1C46"],
    trail="line",
)
S[3]["rows"][5] = hx("DDF4FF") + [0.5]
S[3]["paints"].append("DDF4FF")
S[3]["gloss"].append(0.5)

if want("honeycomb"):
    C, _, _ = geo(3)
    d, w, r = cells(C)
    rr = np.random.RandomState(8)
    f = rr.rand(len(C)) < 0.40
    save(
        "honeycomb",
        sh(d - 0.040),
        sh(np.where(f[w], d - 0.040, -1)),
        np.where(f[w], np.clip(d * 5 - 0.3, 0, 1), 0),
        bits=(8, 8, 4, 8),
    )
skin(
    14,
    "honeycomb",
    ["FFD257", "C2610A", "FFAE0F", "lighter .9"],
    relief=(-0.045, 0.065, 0, 0),
    soft=(0, 0, 0.5, 0),
    through=0.30,
    glow=(0, 0.35, 0.35, 0),
    pose=(14, 8, -12),
    splat=["FFB01E", "FFE28A"],
    trail="honey",
    squash=1.2,
)

if want("frostbite"):
    r = np.random.RandomState(21)
    C = unit(fib(17, 0.4) + r.normal(size=(17, 3)) * 0.22)
    d, w, _ = cells(C)
    n = noise(2.5, 4)
    w1 = 0.034 * np.clip(1.1 + n * 1.3, 0, 1.5)
    c1 = np.where(w1 < 0.018, -0.03, w1 - d)
    C2 = unit(fib(60, 0.9) + r.normal(size=(60, 3)) * 0.14)
    d2, _, _ = cells(C2)
    w2 = 0.022 * np.clip(0.1 + noise(3.0, 9) * 1.8, 0, 1.2)
    c2 = np.where(w2 < 0.017, -0.03, w2 - d2 - 0.002)
    fac = np.random.RandomState(2).rand(len(C))
    save(
        "frostbite",
        sh(uni(c1, c2)),
        np.clip(0.5 + 0.5 * noise(2.4, 6) + 0.0, 0, 1),
        np.clip(fac[w] * 1.0, 0, 1) * np.clip((d - 0.0) / 0.10, 0, 1),
        bits=(8, 5, 4, 8),
    )
skin(
    15,
    "frostbite",
    ["2FA8F5", "FFFFFF", "lighter .9", "lighter .5"],
    soft=(0, 0.5, 0.5, 0),
    depth=0.10,
    clear=0.22,
    through=0.45,
    sheen=0.10,
    rim=0.9,
    pose=(8, 0, 10),
    splat=["D6F3FF", "FFFFFF"],
    trail="snow",
    squash=0.8,
)
S[15]["rows"][1][3] = 0.5

if want("koi"):
    blob = lambda *c: __import__("functools").reduce(
        lambda x, y: smax(x, y, 0.16), [disc(D(a, b_), r_) for a, b_, r_ in c]
    )
    o = uni(
        blob((-6, 66, 0.40), (-34, 50, 0.30), (24, 74, 0.3)),
        blob((64, 10, 0.28), (88, 24, 0.32), (84, -6, 0.26)),
        blob((150, 20, 0.34), (172, 2, 0.30)),
        blob((-96, -6, 0.34), (-118, 14, 0.28), (-84, -26, 0.2)),
        blob((20, -56, 0.26), (44, -62, 0.22)),
        blob((-150, -46, 0.30), (-170, -56, 0.2)),
        blob((-150, 52, 0.22), (-168, 58, 0.2)),
    )
    bl = uni(
        disc(D(20, 44), 0.085),
        disc(D(112, -20), 0.11),
        disc(D(-64, 34), 0.09),
        disc(D(-58, -44), 0.075),
        disc(D(-140, -8), 0.12),
        disc(D(70, -40), 0.08),
    )
    e = []
    h = []
    for s in (-1, 1):
        uv = flat(D(s * 46, -2))
        e.append(circ(uv, 0, 0, 0.165))
        h.append(circ(uv, -0.045, 0.060, 0.056))
    uv = flat(D(0, -12))
    mo = 0.105 - np.hypot(uv[0] * 0.9, uv[1] * 1.25)
    mi = 0.055 - np.hypot(uv[0] * 0.8, uv[1] * 1.2)
    o = np.maximum(np.minimum(o, -uni(*e) - 0.05), mo)
    save("koi", sh(o), sh(uni(bl, mi, *e)), sh(uni(*h)), None)
if want("koi") or want("m"):
    m = cubesphere(9)
    for a0, a1, l in ((-6, 58, 1.42), (50, 112, 1.20)):
        fan(
            m,
            (0, 0.10, 0.66),
            (0, 0, 1),
            (0, 1, 0),
            a0,
            a1,
            l,
            0.085,
            paint=6,
            flut=1,
            rows=4,
            cols=13,
            wave=0.08,
            hem=0,
            sq=2.2,
        )
    fan(
        m,
        (0, 0.80, -0.18),
        (0, 0, 1),
        (0, 1, 0),
        2,
        76,
        0.46,
        0.07,
        paint=2,
        flut=0.3,
        rows=3,
        cols=7,
        wave=0.0,
        hem=0,
        sq=2.2,
    )
    for s in (-1, 1):
        blade(
            m,
            lambda t: np.stack([s * (0.84 + 0.34 * t), -0.28 - 0.20 * t, 0.02 + 0.26 * t], -1),
            leafw(0.19, 0.62),
            leafw(0.07, 0.5),
            [0, 0.6, -1],
            ring=5,
            steps=8,
            paint=6,
            flut=lambda t: t * 0.6,
        )
    m.save("koi")
skin(
    16,
    "koi",
    ["FFFFFF", "FF6B1F", "2C1C46", "FFFFFF"],
    mesh="koi",
    relief=(0.012, 0.012, 0, 0),
    sheen=0.10,
    flutter=(0.09, 7.0),
    burn=0.4,
    turns="upright",
    pose=(12, 56, -12),
    splat=["FF7A2E", "FFFFFF"],
    trail="veil",
)
S[16]["rows"][5] = hx("FF9A5A") + [0.14]
S[16]["paints"].append("FF9A5A")
S[16]["gloss"].append(0.14)

if want("circuit"):
    L = []
    P = []
    H = []
    K = []
    for c, tw in ((D(0, 0), 0), (D(180, 0), 45)):
        uv = flat(c)
        K.append(poly(uv, [(-0.2, -0.2), (0.2, -0.2), (0.2, 0.2), (-0.2, 0.2)], 0.09))
        H.append(poly(uv, [(-0.09, -0.09), (0.09, -0.09), (0.09, 0.09), (-0.09, 0.09)], 0.05))
        for k in range(4):
            a = k * PI / 2
            R = lambda p: (p[0] * np.cos(a) - p[1] * np.sin(a), p[0] * np.sin(a) + p[1] * np.cos(a))
            for j, (x, q) in enumerate(
                [
                    (-0.20, [(-0.20, 0.50), (-0.48, 0.78), (-0.48, 0.98)]),
                    (-0.07, [(-0.07, 0.72), (-0.20, 0.85), (-0.20, 1.22)]),
                    (0.07, [(0.07, 0.96)]),
                    (0.20, [(0.20, 0.58), (0.42, 0.80), (0.42, 1.16)]),
                ]
            ):
                pts = [R((x, 0.28))] + [R(p) for p in q]
                for u, v in zip(pts, pts[1:]):
                    L.append(seg(uv, u, v, 0.033))
                P.append(circ(uv, *pts[-1], 0.085))
                H.append(circ(uv, *pts[-1], 0.036))
    save("circuit", sh(uni(*L)), sh(uni(*P, *K)), sh(uni(*H)))
skin(
    17,
    "circuit",
    ["0B5A46", "52FFC0", "FFC93A", "0B3A36"],
    glow=(0.75, 0, 0, 0),
    relief=(-0.015, 0.03, -0.02, 0),
    rim=0.6,
    pose=(10, -14, -10),
    splat=["1C8C6A", "52FFC0"],
    trail="sparks",
)
S[17]["rows"][2][3] = 0.85
S[17]["gloss"][2] = 0.85

BOLT = [(0.10, 0.52), (-0.30, -0.06), (-0.045, -0.06), (-0.16, -0.56), (0.30, 0.10), (0.035, 0.10), (0.22, 0.52)]
if want("thunder"):
    b = [poly(flat(D(l, 0), tw), np.array(BOLT) * 1.12, 0.028) for l, tw in ((0, -6), (180, -6))]
    b = uni(*b)
    puff = lambda s: uni(*[disc(p, R) for p, R in s])
    r = np.random.RandomState(3)
    c1 = puff(
        [(D(a * 40 + r.uniform(-6, 6), 34 + r.uniform(-7, 7)), r.uniform(0.30, 0.42)) for a in range(9)]
        + [((0, 1, 0), 0.85)]
    )
    c2 = puff(
        [(D(a * 45 + 20, -44 + r.uniform(-5, 5)), r.uniform(0.30, 0.40)) for a in range(8)] + [((0, -1, 0), 0.62)]
    )
    save("thunder", sh(c1), sh(c2), sh(b + 0.060), sh(b))
skin(
    18,
    "thunder",
    ["66719A", "8E9AC6", "454D78", "2C2450", "FFD81F"],
    relief=(0.05, 0.05, 0, 0.05),
    gloss=0.45,
    glow=(0, 0, 0, 0.28),
    pose=(18, -4, 0),
    splat=["7C88B4", "FFD81F"],
    trail="sparks",
    squash=0.9,
)

if want("porcelain"):
    B = []
    Lb = []
    W = []

    def flower(c, R, tw, n=5):
        u, v = flat(c, tw)
        r = np.hypot(u, v)
        a = np.arctan2(u, v)
        e = R * (0.56 + 0.44 * abs(np.cos(a * n / 2)) ** 0.55)
        B.append((e - r) * 0.85)
        Lb.append((e * 0.70 - r) * 0.85)
        W.append(R * 0.24 - r)

    def leaf(c, tw, l):
        u, v = flat(c, tw)
        B.append(
            np.minimum(np.hypot(0, 0) + l * 0.42 - np.hypot(abs(u) + l * 0.62 - l * 0.42 + 0.0, v * 0.72) + l * 0.30, 9)
            * 0.8
        )

    for i, (lo, la, R) in enumerate(
        [
            (-8, 10, 0.40),
            (62, 34, 0.27),
            (58, -34, 0.32),
            (-70, -20, 0.30),
            (-64, 42, 0.22),
            (130, 4, 0.38),
            (190, 38, 0.28),
            (196, -34, 0.34),
            (250, 8, 0.30),
            (0, -66, 0.26),
            (100, 72, 0.26),
        ]
    ):
        flower(D(lo, la), R, i * 29)
    for lo, la, tw in [
        (30, 6, 70),
        (-36, -4, -60),
        (22, 38, 30),
        (-28, 44, -40),
        (28, -24, 110),
        (-32, -40, 220),
        (92, 14, 60),
        (96, -20, 120),
        (160, 30, 40),
        (160, -22, 130),
        (224, 20, 60),
        (226, -16, 120),
        (-96, 18, -50),
        (150, 60, 10),
    ]:
        u, v = flat(D(lo, la), tw)
        k = 0.135
        B.append((np.hypot(k * 0.55, k) * 1.0 - np.hypot(abs(u) + k * 0.55, v)) * 1.0)
    cr = path(
        [D(-34, 78), D(-20, 52), D(12, 40), D(22, 20), D(38, 8), D(34, -18), D(50, -40), D(44, -66), D(80, -80)], 0.030
    )
    cr = uni(
        cr,
        path([D(38, 8), D(70, 2), D(88, 12)], 0.026, 0.010),
        path([D(34, -18), D(8, -34), D(-10, -40)], 0.026, 0.010),
    )
    save("porcelain", sh(uni(*B)), sh(uni(*Lb)), sh(uni(*W)), sh(cr))
skin(
    19,
    "porcelain",
    ["FFFFFF", "2B5BE3", "8FB7FF", "FFFFFF", "FFC23A"],
    relief=(0, 0, 0, 0.035),
    rim=0.7,
    pose=(2, 4, 0),
    splat=["4B7BF0", "FFFFFF"],
    trail="ribbon",
    squash=0.7,
)
S[19]["rows"][4][3] = 0.95
S[19]["gloss"][4] = 0.95


def stars(n, seed, a=0.022, b=0.06, pw=3, big=0):
    r = np.random.RandomState(seed)
    o = [disc(unit(r.normal(size=3)), a + (b - a) * r.rand() ** pw) for _ in range(n)]
    for _ in range(big):
        uv = flat(unit(r.normal(size=3)), r.uniform(-10, 10))
        s = r.uniform(0.13, 0.19)
        o.append((s**0.5 - (abs(uv[0]) ** 0.5 + abs(uv[1]) ** 0.5)) * 0.28)
    return uni(*o)


if want("nebula"):
    w = lambda s, f=1.7: np.clip(0.5 + 0.62 * noise(f, s, 3), 0, 1)
    save("nebula", w(31), w(45), w(52, 2.1) * 0.9, sh(stars(46, 6, 0.020, 0.055, 2, 9)), bits=(6, 6, 6, 8))
skin(
    20,
    "nebula",
    ["1C0F5E", "8B35F2", "17C9D6", "FF5FC0", "FFF6D0"],
    soft=(0.42, 0.36, 0.34, 0),
    depth=0.14,
    drift=(0.05, 0.35),
    glow=(0.25, 0.30, 0.30, 1.0),
    rim=0.5,
    pose=(0, 40, 0),
    splat=["8B35F2", "2FE0E0"],
    trail="stars",
)

if want("gold-leaf"):
    bw = band((0, 1, 0), 0.27)
    st = 0
    r = np.random.RandomState(5)
    for _ in range(9):
        st = st + np.sin(
            Y * r.uniform(20, 52) + r.uniform(0, 6) + 0.25 * np.sin(PH * r.randint(1, 4) + r.uniform(0, 6))
        )
    riv = uni(*[disc(D(a * 30, 0), 0.085) for a in range(12)])
    ed = uni(band((0, 1, 0), 0.045, 0.27), band((0, 1, 0), 0.045, -0.27))
    save("gold-leaf", np.clip(0.5 + st / 7, 0, 1), sh(bw), sh(ed), sh(riv), bits=(4, 8, 8, 8))
skin(
    21,
    "gold-leaf",
    [("FFC02E", 1), ("darker .3", 1), ("B8610C", 0.9), ("FFD45C", 1), ("FFE08A", 1)],
    soft=(0.5, 0, 0, 0),
    relief=(0, -0.05, 0.06, 0.06),
    rim=0.25,
    pose=(-20, 10, 24),
    splat=["FFC93A", "FFF0B0"],
    trail="coins",
    squash=0.6,
)

if want("aurora"):

    def cur(base, amp, k, ph, h, rk, s):
        b = base + amp * np.sin(k * PH + ph) + amp * 0.45 * np.sin((k + 1) * PH + ph * 2)
        la = PI / 2 - TH
        t = (la - b) / h
        ray = 0.80 + 0.20 * np.sin(PH * rk + 3 * np.sin(PH * 2 + s))
        return np.clip(np.clip(t / 0.16, 0, 1) * np.clip(1 - t, 0, 1) ** 1.1 * ray * 1.05, 0, 1)

    hill = uni(
        *[
            disc(D(a, -62 + b), r_)
            for a, b, r_ in [
                (0, -4, 0.42),
                (50, 3, 0.40),
                (100, -5, 0.46),
                (150, 2, 0.38),
                (205, -3, 0.44),
                (255, 3, 0.42),
                (305, -2, 0.42),
            ]
        ]
        + [disc((0, -1, 0), 0.62)]
    )
    save(
        "aurora",
        cur(-0.50, 0.17, 2, 0.4, 1.05, 14, 1),
        cur(0.02, 0.18, 2, 2.2, 0.95, 16, 2),
        sh(hill),
        sh(np.where(PI / 2 - TH > -0.1, stars(40, 12, 0.018, 0.045, 2, 5), -1)),
        bits=(7, 7, 8, 8),
    )
skin(
    22,
    "aurora",
    ["141C66", "2BF5A0", "FF5FC8", "0C1040", "FFFBE0"],
    soft=(0.5, 0.5, 0, 0),
    depth=0.08,
    drift=(0.06, 1.1),
    glow=(0.75, 0.70, 0, 1.0),
    relief=(0, 0, 0.02, 0),
    pose=(18, 20, 0),
    turns="upright",
    splat=["FF7FD0", "2BF5A0"],
    trail="ribbon",
)

if want("mushroom"):
    sp = uni(
        *[
            disc(p, r_)
            for p, r_ in [
                ((0, 1, 0), 0.30),
                (D(-8, 36), 0.24),
                (D(52, 48), 0.20),
                (D(100, 34), 0.24),
                (D(160, 42), 0.22),
                (D(215, 36), 0.24),
                (D(268, 48), 0.20),
                (D(310, 26), 0.15),
                (D(22, 15), 0.13),
                (D(76, 14), 0.15),
                (D(130, 14), 0.14),
                (D(188, 14), 0.15),
                (D(242, 14), 0.14),
                (D(-40, 13), 0.13),
            ]
        ]
    )
    e = []
    h = []
    k = []
    for s in (-1, 1):
        uv = flat(D(s * 21, -24))
        e.append((0.145 - np.hypot(uv[0] * 1.35, uv[1])))
        h.append(circ(uv, -0.026, 0.055, 0.046))
        k.append(circ(flat(D(s * 40, -36)), 0, 0, 0.095))
    save("mushroom", None, sh(uni(sp, *h)), sh(uni(*e)), sh(uni(*k)))
    Fh = sh(uni(*h))
if want("mushroom") or want("m"):
    m = Mesh()
    body = [(0.76 * np.sin(x), -0.25 - 0.75 * np.cos(x)) for x in np.linspace(0, 2.15, 12)]

    def bd(P):
        return unit(P - np.array([0, 0.06, 0]))

    P0 = np.asarray(body)
    lathe(body, 32, m, d=bd, paint=11, dark=np.clip((0.18 - P0[:, 1:2]) / 0.34, 0.35, 1))
    cap = [(0.42, 0.16), (0.80, 0.07), (1.06, 0.03), (1.17, 0.06), (1.20, 0.14)]
    und = cap
    lathe(und, 32, m, paint=1, dark=np.array([0.45, 0.62, 0.8, 0.9, 1.0])[:, None])
    dome = [(1.20 * np.cos(x) ** 0.92, 0.14 + 1.02 * np.sin(x)) for x in np.linspace(0, PI / 2, 10)]
    dome[-1] = (0, 1.16)
    an = np.linspace(PI / 2, 0, 10)

    def dd(P):
        a = np.arctan2(P[..., 0], -P[..., 2])
        t = an[:, None]
        return np.stack([np.sin(t) * np.sin(a), np.cos(t) + 0 * a, -np.sin(t) * np.cos(a)], -1)

    lathe(dome, 32, m, d=dd, paint=12)
    m.save("mushroom")
skin(
    23,
    "mushroom",
    ["FFEFD2", "F5262F", "FFFFFF", "2C1C46", "FF9A84"],
    mesh="mushroom",
    relief=(0, 0.04, 0, 0),
    burn=0.4,
    turns="upright",
    pose=(12, -8, -5),
    splat=["F5363C", "FFFFFF"],
    trail="ribbon",
    squash=1.3,
)

if want("puffer"):
    la = PI / 2 - TH
    be = np.clip(0.5 + (-0.22 - la + 0.10 * np.sin(PH * 2)) * 2.6, 0, 1)
    e = []
    i_ = []
    h = []
    for s in (-1, 1):
        uv = flat(D(s * 35, 5))
        e.append(circ(uv, 0, 0, 0.215))
        i_.append(circ(uv, -s * 0.045, -0.01, 0.135))
        h.append(circ(uv, -0.07, 0.06, 0.050))
    uv = flat(D(0, -14))
    mo = np.minimum(0.105 - np.hypot(uv[0], uv[1] * 1.3), 9)
    save("puffer", be * 0.999, sh(uni(*e, -9 + 0 * la)), sh(uni(*i_, mo)), sh(uni(*h)))
if want("puffer") or want("m"):
    m = cubesphere(7, f=lambda q: q * 0.90)
    r = np.random.RandomState(1)
    t = np.array([0, 0.45, 0.85, 1.0])
    for p in fib(29, 0.2):
        if (
            ang(D(35, 5), p[None])[0] < 0.42
            or ang(D(-35, 5), p[None])[0] < 0.42
            or ang(D(0, -14), p[None])[0] < 0.34
            or ang(D(0, 10), p[None])[0] < 0.3
        ):
            continue
        L = 0.30
        lathe(
            [(0.17, 0), (0.115, L * 0.48), (0.055, L * 0.88), (0, L)],
            6,
            m,
            axis=p,
            at=p * 0.87,
            paint=6,
            unf=np.array([0, 0.1, 0.2, 0.25])[:, None],
            dark=np.array([0.8, 1, 1, 1])[:, None],
        )
    for s in (-1, 1):
        blade(
            m,
            lambda t: np.stack([s * (0.80 + 0.44 * t), -0.10 + 0.10 * t, 0.10 + 0.10 * t], -1),
            leafw(0.21, 0.6),
            leafw(0.08, 0.5),
            [0, 0.3, -1],
            ring=6,
            steps=6,
            paint=6,
            flut=lambda t: t,
        )
    m.save("puffer")
skin(
    24,
    "puffer",
    ["FFC61F", "FFF6DC", "FFFFFF", "2C1C46", "FFFFFF"],
    mesh="puffer",
    soft=(0.30, 0, 0, 0),
    relief=(0, 0.03, 0, 0),
    swell=0.16,
    flutter=(0.08, 16.0),
    turns="upright",
    pose=(20, -8, 0),
    burn=0.45,
    splat=["FFD23A", "FF8F1F"],
    trail="bubbles",
    squash=1.4,
)
S[24]["rows"][5] = hx("FF9A1F") + [0.12]
S[24]["paints"].append("FF9A1F")
S[24]["gloss"].append(0.12)

# 25-36, 1001-1003
if want("robo"):
    uv = flat(D(0, 4))
    r = np.hypot(*uv)
    ring = 0.56 - r
    iris = 0.44 - r
    pu = 0.20 - r
    hi = uni(circ(uv, -0.15, 0.17, 0.095), circ(uv, 0.13, -0.15, 0.045))
    seam = uni(
        band((0, 1, 0), 0.022, -0.52),
        np.minimum(band((1, 0, 0), 0.022), np.where(TH < 0.9, 9, -9)),
        *[np.minimum(disc(D(a, -46), 0.055), 9) for a in range(30, 360, 60)],
    )
    save("robo", sh(uni(ring, np.minimum(seam, -0.05 - ring) * 1.0)), sh(iris), sh(pu), sh(hi))
if want("robo") or want("m"):
    m = cubesphere(9)
    for s in (-1, 1):
        lathe(
            [(0.30, -0.10), (0.30, 0.05), (0.26, 0.10), (0.12, 0.13), (0, 0.13)],
            14,
            m,
            axis=(s, 0, 0),
            at=(s * 0.93, 0.02, 0.02),
            paint=6,
        )
    lathe([(0.055, 0), (0.04, 0.22)], 8, m, at=(0, 0.97, 0), paint=6)
    lathe(ell(0.125, 6), 10, m, at=(0, 1.26, 0), paint=3)
    m.save("robo")
skin(
    25,
    "robo",
    [("D3DAF0", 0.78), ("3A3566", 0.5), "14CFC6", "10214E", "FFFFFF"],
    mesh="robo",
    relief=(-0.05, 0.05, 0, 0),
    glow=(0, 0.45, 0, 0.8),
    rim=0.5,
    burn=0.45,
    turns="upright",
    pose=(20, -18, 0),
    splat=["B9C4EC", "22D0C8"],
    trail="sparks",
    squash=0.7,
)
S[25]["rows"][5] = hx("8E98C8") + [0.75]
S[25]["paints"].append("8E98C8")
S[25]["gloss"].append(0.75)

R0, r0 = 0.66, 0.385
if want("donut"):
    # v from 0 (the bottom) over the inner side, the top and the outer side, back to the bottom
    v = np.clip((TH - 0.32) / (PI - 0.64), 0, 1)
    t = v * 2 * PI
    rad = R0 - r0 * np.sin(t)
    y = -r0 * np.cos(t)
    P = np.stack([rad * np.sin(PH), y, -rad * np.cos(PH)], -1)
    wob = 0.055 * np.sin(PH * 7) + 0.045 * np.sin(PH * 4 + 1)
    lim = 0.36 * 2 * PI / 2
    a = np.abs(t - PI)
    edge = (1.38 + wob * 2.6 - a) * r0
    r = np.random.RandomState(9)
    sp = [[], [], []]
    pts = []
    for i in range(900):
        f, w = r.uniform(0, 2 * PI), r.uniform(-0.98, 1.0) + PI
        q = np.array([(R0 - r0 * np.sin(w)) * np.sin(f), -r0 * np.cos(w), -(R0 - r0 * np.sin(w)) * np.cos(f)])
        if any(np.linalg.norm(q - p) < 0.205 for p in pts):
            continue
        pts.append(q)
        n = unit(np.array([-np.sin(w) * np.sin(f), -np.cos(w), np.sin(w) * np.cos(f)]))
        d = unit(np.cross(n, unit(r.normal(size=3)))) * 0.062
        a1, b1 = q - d, q + d
        e = b1 - a1
        tt = np.clip((P - a1) @ e / (e @ e), 0, 1)
        sp[len(pts) % 3].append(0.034 - np.linalg.norm(P - a1 - tt[:, None] * e, axis=1))
    save("donut", sh(edge), *[sh(uni(*s) * 1.5) for s in sp])
if want("donut") or want("m"):
    k, c = 16, 44
    v = np.linspace(0, 1, k + 1)[:, None]
    f = np.linspace(0, 2 * PI, c + 1)[None]
    t = v * 2 * PI
    rad = R0 - r0 * np.sin(t)
    P = np.stack([rad * np.sin(f), -r0 * np.cos(t) * np.ones_like(f), -rad * np.cos(f)], -1)
    n = np.stack([-np.sin(t) * np.sin(f), -np.cos(t) * np.ones_like(f), np.sin(t) * np.cos(f)], -1)
    th = 0.32 + v * (PI - 0.64)
    d = np.stack([np.sin(th) * np.sin(f), np.cos(th) * np.ones_like(f), -np.sin(th) * np.cos(f)], -1)
    Mesh().grid(P, normals=n, d=d, dark=np.where(np.sin(t) > 0.3, 1 - 0.25 * np.sin(t), 1)).save("donut")
skin(
    26,
    "donut",
    ["F2B25C", "FF6FB2", "FFFFFF", "FFE14A", "35C8F0"],
    mesh="donut",
    relief=(0.07, 0.035, 0.035, 0.035),
    through=0.1,
    turns="upright",
    pose=(-46, 0, -14),
    splat=["FF7CBC", "FFE14A"],
    trail="confetti",
    squash=1.2,
)

if want("little-planet"):
    la = PI / 2 - TH
    wv = lambda k, a, p: a * np.sin(PH * k + p)
    b = lambda o, w, k, a, p: w - abs(la - o - wv(k, a, p))
    uv = flat(D(-24, -24))
    sp = 0.17 - np.hypot(uv[0] * 0.66, uv[1] * 1.15)
    save(
        "little-planet",
        sh(uni(b(0.52, 0.13, 3, 0.03, 0), b(-0.34, 0.17, 4, 0.035, 2))),
        sh(uni(b(0.13, 0.12, 5, 0.03, 1), b(-0.86, 0.14, 3, 0.02, 0))),
        sh(uni(disc((0, 1, 0), 0.42), b(-0.05, 0.035, 4, 0.03, 0))),
        sh(sp),
    )
if want("little-planet") or want("m"):
    m = Mesh()
    body = cubesphere(8, f=lambda q: q * 0.80, m=m)
    ax = unit((0.40, 1, -0.16))
    rp = lambda a, b, h: [(a, 0), (a + 0.03, -h), (b - 0.03, -h), (b, 0), (b - 0.03, h), (a + 0.03, h), (a, 0)]
    for a, b_, h, p in ((1.0, 1.20, 0.045, 6), (1.24, 1.44, 0.055, 2)):
        lathe(rp(a, b_, h)[::1], 30, m, axis=ax, paint=p)
    m.save("little-planet")
skin(
    27,
    "little-planet",
    ["FF9F5A", "FFD28A", "F2674F", "FFF0C8", "D9452F"],
    mesh="little-planet",
    relief=(0.012, 0.012, 0.012, 0.02),
    turns="upright",
    pose=(-10, -20, 0),
    splat=["FF9F5A", "8FE3FF"],
    trail="stars",
    squash=0.9,
)
S[27]["rows"][5] = hx("7FD8FF") + [0.5]
S[27]["paints"].append("7FD8FF")
S[27]["gloss"].append(0.5)

if want("cube"):
    A = abs(Q)
    mx = A.max(1)
    o = np.sort(A / mx[:, None], 1)
    a, b = np.arctan(o[:, 1]), np.arctan(o[:, 0])
    da, db = a - 0.50, b - 0.50
    w = 0.22
    da, db = da + w, db + w
    inl = w - np.hypot(np.maximum(da, 0), np.maximum(db, 0)) - np.minimum(np.maximum(da, db), 0)
    save("cube", sh(inl), None, None, None)
if want("cube") or want("m"):
    m = Mesh()
    k = 10
    u = np.tan(np.linspace(-1, 1, k + 1) * PI / 4)
    a, b = np.meshgrid(u, u)
    pw = 5.2
    f = lambda q: q / ((np.abs(q) ** pw).sum(-1, keepdims=True)) ** (1 / pw) * 0.80
    for ax in range(3):
        for sg in (-1, 1):
            P = np.zeros((k + 1, k + 1, 3))
            P[..., ax] = sg
            P[..., (ax + 1) % 3] = a
            P[..., (ax + 2) % 3] = b
            q = unit(P)
            g = f(q)
            n = unit(np.sign(g) * np.abs(g) ** (pw - 1))
            m.grid(g, d=q, normals=n, paint=11 + [[0, 2], [1, 3], [4, 5]][ax][sg > 0])
    m.save("cube")
# paints 1 to 4 are whole sides here, so the inlay is part 7: the pattern's first field brightens it
skin(
    28,
    "cube",
    ["FF4D6A", "lighter .5", "FFC21F", "2FC7F2", "7A4CFF", "4ED36A"],
    mesh="cube",
    relief=(0.055, 0, 0, 0),
    pose=(-24, 38, 0),
    splat=["FF5D7E", "FFC93A"],
    trail="confetti",
    squash=0.8,
)

if want("snail") or want("m"):
    m = Mesh()
    T = 2.7
    k, al = 48, 0.42
    t = 1 - (1 - np.linspace(0, 1, k + 1)) ** 1.45
    r_ = 0.84 * 2.05 ** (-(1 - t) * T)
    a = -t * T * 2 * PI + PI * 0.30
    C = np.stack([r_ * np.cos(a) + 0.10, r_ * np.sin(a) + 0.04, 0 * a], -1)
    Rd = np.stack([np.cos(a), np.sin(a), 0 * a], -1)
    Zd = np.array([0, 0, -1.0])
    zs = 1.7
    for v0, v1, n_, p in (
        (-0.62, 0.62, 3, 1),
        (0.62, 1.38, 2, 2),
        (1.38, PI, 3, 1),
        (PI, 4.90, 3, 1),
        (4.90, 2 * PI - 0.62, 2, 2),
    ):
        v = np.linspace(v0, v1, n_ + 1)
        P = C[:, None] + al * r_[:, None, None] * (
            Rd[:, None] * np.cos(v)[None, :, None] + Zd * np.sin(v)[None, :, None] * zs
        )
        n = Rd[:, None] * np.cos(v)[None, :, None] + Zd * np.sin(v)[None, :, None] / zs
        m.grid(P, normals=unit(n), paint=p, dark=(np.clip(0.72 + 0.42 * np.cos(v), 0.42, 1))[None, :] + 0 * t[:, None])
    e = C[-1]
    T_ = unit(np.array([np.sin(a[-1]), -np.cos(a[-1]), 0]))
    lathe(
        [(0.93, -0.10), (1.12, 0), (1.05, 0.15), (0.80, 0.06), (0.0, -0.05)],
        14,
        m,
        axis=T_,
        at=e,
        paint=3,
        scl=(al * r_[-1] * 1.0, al * r_[-1], al * r_[-1] * 1.0),
    )
    lathe(ell(0.135, 4), 8, m, axis=(0, 0, 1), at=(0.10, 0.04, 0), scl=(1, 1.3, 1), paint=1)
    m.save("snail")
skin(
    29,
    "snail",
    ["E58A35", "FFEFCB", "FFB9A0"],
    mesh="snail",
    turns="upright",
    pose=(20, -24, 0),
    splat=["F0A04E", "FFEFCB"],
    trail="line",
    squash=0.9,
)

if want("pearl") or want("m"):
    m = Mesh()
    k, c = 6, 35
    al = np.linspace(-1, 1, c + 1)[None]
    t = np.linspace(0, 1, k + 1)[:, None]
    lob = abs(np.cos(al * 3.5 * PI + PI / 2 * 0)) ** 0.75

    def dish(s, dz):
        A = al * 2.30
        rim = np.stack([1.24 * np.sin(A), 0.10 + 1.20 * np.cos(A), 0 * A + 0.10], -1) * s
        H = np.array([0, -0.98, 0.30])
        tt = (t**0.85)[..., None]
        P = H + (rim - H) * tt * (1 + 0.075 * (lob - 0.5)[..., None] * tt)
        z = (
            0.74 * np.sin(np.clip(t, 0, 1) * PI * 0.92 + 0.12) ** 0.9 * (1 - 0.35 * al**2)
            + 0.06 * lob * np.sin(t * PI)
            + dz
        )
        P = P + np.stack([0 * z, 0 * z, z], -1)
        return P

    def nrm(P, sg):
        n = np.cross(np.gradient(P, axis=1), np.gradient(P, axis=0))
        n = unit(n + 1e-9)
        n[0] = (0, 0, sg)
        return np.where(n[..., 2:3] * sg < 0, -n, n)

    i_, o = dish(1.0, 0.0), dish(1.03, 0.13)
    m.grid(i_, normals=nrm(i_, -1), paint=3, dark=0.40 + 0.60 * np.clip(t * 1.15, 0, 1) + 0 * al)
    m.grid(o, normals=nrm(o, 1), paint=2)
    f_ = np.stack(
        [i_[-1], i_[-1] * 0.5 + o[-1] * 0.5 + np.array([0, 0, -0.07]) + unit(i_[-1] * [1, 1, 0]) * 0.03, o[-1]]
    )
    u_ = unit(i_[-1] * [1, 1, 0])
    m.grid(f_, normals=np.stack([unit(u_ * 0.2 + [0, 0, -1]), unit(u_ * 0.8 + [0, 0, -1]), u_]), paint=4)
    cubesphere(6, m=m, f=lambda q: q * 0.78 - np.array([0, 0.06, 0.10]), paint=1)
    m.save("pearl")
skin(
    30,
    "pearl",
    [("FFFDF8", 0.5), "FF8FA8", "FF9DB8", "FFD9E2"],
    mesh="pearl",
    sheen=0.26,
    rim=0.7,
    turns="upright",
    pose=(16, -16, 0),
    splat=["FFE3EC", "BFE6FF"],
    trail="bubbles",
    squash=0.8,
)

if want("dragon-egg"):
    rows = []
    n = 9
    best = np.full(N * N, -9.0)
    light = np.zeros(N * N)
    top = np.full(N * N, -1.0)
    dth = PI / (n + 0.6)
    # scales overlap like roof tiles: higher ones are in front of lower ones
    for j in range(n + 2):
        t0 = 0.10 + j * dth * 0.92
        cnt = max(1, int(round(2 * PI * np.sin(min(max(t0, 0.25), PI - 0.25)) / 0.50)))
        if j == 0:
            cnt = 1
        for i in range(cnt):
            l = (i + 0.5 * (j % 2)) * 360 / cnt
            c = D(l, 90 - np.degrees(t0))
            R = 0.335 if cnt > 1 else 0.42
            uv = flat(c)
            x, y = uv
            y = y + 0.02
            d = R - np.hypot(x * 1.02, np.maximum(-y, 0) * 0.92 + np.maximum(y, 0) * 1.0)
            ins = (d > 0) & (top < 0)
            light = np.where(ins, np.clip(0.18 + (-y) / R * 0.62 + 0.0, 0, 1), light)
            best = np.where(top < 0, np.where(ins, d, np.maximum(best, d)), np.minimum(best, np.maximum(-(-9), 9)))
            newer = (top < 0) & ins
            best = np.where(newer, d, best)
            top = np.where(newer, j, top)
    # gap lines: distance to the edge of the scale that is on top, or to any scale above
    S_ = np.full(N * N, 9.0)
    done = np.zeros(N * N, bool)
    near = np.full(N * N, 9.0)
    for j in range(n + 2):
        t0 = 0.10 + j * dth * 0.92
        cnt = max(1, int(round(2 * PI * np.sin(min(max(t0, 0.25), PI - 0.25)) / 0.50)))
        if j == 0:
            cnt = 1
        dd = np.full(N * N, -9.0)
        for i in range(cnt):
            l = (i + 0.5 * (j % 2)) * 360 / cnt
            R = 0.335 if cnt > 1 else 0.42
            x, y = flat(D(l, 90 - np.degrees(t0)))
            y = y + 0.02
            d = R - np.hypot(x * 1.02, np.maximum(-y, 0) * 0.92 + np.maximum(y, 0))
            both = np.minimum(np.maximum(dd, d), 9)
            S_ = np.where(~done, np.minimum(S_, np.where((dd > 0) & (d > 0), abs(dd - d) / 1.6, 9)), S_)
            dd = np.maximum(dd, d)
        S_ = np.where(~done, np.minimum(S_, abs(dd)), S_)
        done |= dd > 0
    save(
        "dragon-egg", np.clip(light, 0, 1), np.clip((light - 0.62) * 2.6, 0, 1), None, sh(0.036 - S_), bits=(5, 4, 8, 8)
    )
if want("dragon-egg") or want("m"):
    cubesphere(
        11, f=lambda q: q * np.stack([0.90 - 0.10 * q[..., 1], 1.06 + 0 * q[..., 1], 0.90 - 0.10 * q[..., 1]], -1)
    ).save("dragon-egg")
skin(
    31,
    "dragon-egg",
    ["0E8A56", "3BD47C", "B9F58A", "FF8A2A", "06503F"],
    mesh="dragon-egg",
    soft=(0.5, 0.5, 0, 0),
    relief=(0, 0, 0, -0.05),
    glow=(0, 0, 0, -1),
    burn=0.15,
    rim=0.6,
    pose=(8, 0, -14),
    splat=["2FC77A", "C8FF8A"],
    trail="sparks",
    squash=0.8,
)

if want("crown-jewel") or want("m"):
    m = Mesh()
    r = np.random.RandomState(6)
    n = 8

    def ringp(n, rad, y, off):
        a = (np.arange(n) + off) * 2 * PI / n
        return np.stack([rad * np.sin(a), y + 0 * a, -rad * np.cos(a)], -1)

    def face(P, p):
        P = np.array(P)
        c = P.mean(0)
        nn = unit(np.cross(P[1] - P[0], P[2] - P[0]))
        nn = nn if nn @ c > 0 else -nn
        nn = unit(nn + unit(c) * 0.0)
        m.add(
            P,
            np.tile(nn, (len(P), 1)),
            np.tile(unit(c), (len(P), 1)),
            [[0, i, i + 1] for i in range(1, len(P) - 1)],
            paint=p,
        )

    for s in (1, -1):
        A, B_, C_ = ringp(n, 0.46, s * 0.90, 0.5), ringp(n, 0.82, s * 0.58, 0), ringp(n, 1.0, s * 0.15, 0.5)
        face(A, 5)
        for i in range(n):
            j = (i + 1) % n
            face([A[i], A[i - 1], B_[i]], [1, 2, 3][r.randint(3)])
            face([A[i], B_[i], C_[i], B_[j]][:4], [1, 4, 1, 2][r.randint(4)])
            face([B_[i], C_[i], C_[i - 1]], [2, 3, 1][r.randint(3)])
    lathe([(0.88, -0.15), (1.03, -0.13), (1.06, 0), (1.03, 0.13), (0.88, 0.15)], 48, m, paint=6)
    for i in range(8):
        a = i * PI / 4
        lathe(
            ell(0.075, 4, PI / 2, PI),
            8,
            m,
            axis=(np.sin(a), 0, -np.cos(a)),
            at=(1.05 * np.sin(a), 0, -1.05 * np.cos(a)),
            paint=6,
        )
    m.save("crown-jewel")
skin(
    32,
    "crown-jewel",
    [("FF1F55", 0.62), ("D4003E", 0.6), ("FF5A80", 0.62), ("A80034", 0.6), ("FF8FA8", 0.64), ("FFC63A", 1)],
    mesh="crown-jewel",
    through=0.8,
    rim=0.6,
    pose=(-18, 10, 16),
    splat=["FF2E60", "FFC63A"],
    trail="lights",
    squash=0.5,
)

if want("compass"):
    uv = flat(D(0, 0))
    u, v = uv
    r = np.hypot(u, v)
    face = 0.80 - r
    tick = uni(
        *[
            seg(
                uv,
                (0.64 * np.sin(a), 0.64 * np.cos(a)),
                (0.71 * np.sin(a), 0.71 * np.cos(a)),
                0.032 if i % 2 == 0 else 0.022,
            )
            for i, a in enumerate(np.arange(8) * PI / 4)
        ],
        0.02 - abs(r - 0.50) - 9 * (r > 9),
    )
    red = poly(uv, [(-0.145, 0), (0, -0.60), (0.145, 0)], 0.02)
    wh = poly(uv, [(-0.145, 0), (0.145, 0), (0, 0.60)], 0.02)
    hub = 0.085 - r
    back = uni(band((0, 1, 0), 0.03), *[disc(D(a, 0), 0.08) for a in (90, -90, 180)])
    save("compass", sh(face), sh(uni(tick, wh, np.where(Z > 0, band((0, 1, 0), 0.05), -9))), sh(red), sh(hub))
if want("compass") or want("m"):
    m = cubesphere(9)
    lathe(
        [(0.93, -0.20), (0.90, -0.02), (0.84, 0.06), (0.77, 0.05), (0.73, -0.05)],
        36,
        m,
        axis=(0, 0, -1),
        at=(0, 0, -0.66),
        paint=6,
    )
    lathe([(0.10, 0), (0.10, 0.10), (0.0, 0.13)], 10, m, at=(0, 0.96, 0), paint=6)
    u = np.linspace(0, 2 * PI, 13)
    v = np.linspace(0, 2 * PI, 6)
    P = np.stack(
        [
            (0.13 + 0.045 * np.cos(v)[None]) * np.cos(u)[:, None],
            1.20 + (0.13 + 0.045 * np.cos(v)[None]) * np.sin(u)[:, None],
            0.045 * np.sin(v)[None] + 0 * u[:, None],
        ],
        -1,
    )
    n = np.stack(
        [np.cos(v)[None] * np.cos(u)[:, None], np.cos(v)[None] * np.sin(u)[:, None], np.sin(v)[None] + 0 * u[:, None]],
        -1,
    )
    m.grid(P, normals=n, paint=6)
    m.save("compass")
skin(
    33,
    "compass",
    [("E3A23C", 0.95), "FFF6DE", "3A2F6E", "FF3B55", ("FFC63A", 0.95)],
    mesh="compass",
    relief=(0, 0.0, 0.04, 0.04),
    rim=0.5,
    turns="upright",
    pose=(22, -16, 0),
    splat=["E8AE4A", "FF3B55"],
    trail="line",
    squash=0.7,
)
S[33]["rows"][5] = hx("FFC24A") + [1]
S[33]["paints"].append("FFC24A")
S[33]["gloss"].append(1)

if want("phoenix"):
    n = 8
    dth = PI / n
    S_ = np.full(N * N, 9.0)
    done = np.zeros(N * N, bool)
    li = np.zeros(N * N)
    tip = np.full(N * N, -9.0)
    for j in range(n + 2):
        t0 = 0.06 + j * dth * 0.86
        cnt = 1 if j == 0 else max(3, int(round(2 * PI * np.sin(min(max(t0, 0.3), PI - 0.3)) / 0.52)))
        dd = np.full(N * N, -9.0)
        cl = np.zeros(N * N)
        ct = np.full(N * N, -9.0)
        for i in range(cnt):
            x, y = flat(D((i + 0.5 * (j % 2)) * 360 / cnt, 90 - np.degrees(t0)))
            y = y + 0.05
            yy = -y / 0.46
            w = 0.30 * np.where(yy > 0, np.sqrt(np.clip(1 - np.clip(yy, 0, 1) ** 1.7, 0, 1)), 1)
            d = np.where(yy < 1, np.minimum((w - abs(x)) * 0.85, 0.46 + y), -0.05 - np.hypot(x, y + 0.46) * 0.8)
            d = np.where(y > 0.28, -9, d)
            b = d > dd
            S_ = np.where(~done & (dd > 0) & (d > 0), np.minimum(S_, abs(dd - d) / 1.6), S_)
            cl = np.where(b, np.clip(yy * 0.5 + 0.35, 0, 1), cl)
            ct = np.where(b, d - 0.0, ct)
            dd = np.maximum(dd, d)
        ins = ~done & (dd > 0)
        li = np.where(ins, cl, li)
        S_ = np.where(~done, np.minimum(S_, abs(dd)), S_)
        done |= dd > 0
    e = []
    h = []
    save("phoenix", np.clip(li * 1.35 - 0.25, 0, 1), np.clip((li - 0.55) * 2.4, 0, 1), sh(0.034 - S_), None)
if want("phoenix"):
    im = np.array(Image.open(f"{OUT}/skins/phoenix.png")).reshape(-1, 4) / 255.0
    fa = []
    h = []
    for s in (-1, 1):
        uv = flat(D(s * 27, 5))
        fa.append(0.150 - np.hypot(uv[0] * 1.2, uv[1]))
        h.append(uv)
    ey = uni(*fa)
    msk = smax(smax(disc(D(-24, 2), 0.36), disc(D(24, 2), 0.36), 0.2), disc(D(0, -12), 0.34), 0.2)
    mk = np.clip(msk / 0.03, 0, 1)
    save(
        "phoenix",
        im[:, 0] * (1 - mk) + mk * 1.0,
        im[:, 1] * (1 - mk) + mk * 1.0,
        np.where(msk > -0.02, np.maximum(np.minimum(im[:, 2], sh(-msk)), sh(ey)), im[:, 2]),
        sh(uni(*[circ(u, -0.03, 0.055, 0.048) for u in h])),
        bits=(5, 5, 8, 8),
    )
if want("phoenix") or want("m"):
    m = cubesphere(8)
    for s in (-1, 1):
        for q, (l, w, up, pa) in enumerate([(1.10, 0.21, 0.95, 2), (0.98, 0.20, 0.42, 3), (0.72, 0.17, -0.02, 6)]):
            blade(
                m,
                lambda t: np.stack(
                    [s * (0.62 + l * t * 0.92), 0.16 - 0.16 * q + (up * l) * t**1.35, 0.22 + 0.06 * q + 0.12 * t], -1
                ),
                leafw(w, 0.42, 0.004),
                leafw(0.085, 0.4, 0.004),
                [0, 0.25, -1],
                ring=6,
                steps=8,
                paint=pa,
                flut=lambda t: t * t,
                unf=0.50,
            )
    for x, l, pa in ((0, 0.56, 3), (-0.20, 0.36, 2), (0.20, 0.36, 2)):
        blade(
            m,
            lambda t: np.stack(
                [x + x * 1.2 * t + 0.10 * np.sin(t * 3.5) * (1 if x == 0 else 0), 0.88 + l * t, 0.10 + 0.26 * t], -1
            ),
            leafw(0.13, 0.36, 0.004),
            leafw(0.08, 0.36, 0.004),
            [0, 0, -1],
            ring=6,
            steps=6,
            paint=pa,
            flut=lambda t: t * 0.5,
        )
    lathe(
        [(0.17, 0), (0.14, 0.12), (0.06, 0.30), (0, 0.34)],
        8,
        m,
        axis=unit(D(0, -20)),
        at=D(0, -11) * 0.94,
        scl=(1, 1, 1),
        paint=2,
    )
    m.save("phoenix")
skin(
    34,
    "phoenix",
    ["E3202E", "FF7A1A", "FFD23A", "5A1030", "FFFFFF"],
    mesh="phoenix",
    soft=(0.5, 0.5, 0, 0),
    relief=(0, 0, -0.05, 0),
    glow=(0, 0.15, 0, 0),
    flutter=(0.10, 9.0),
    burn=0.3,
    turns="upright",
    pose=(20, -8, 0),
    splat=["FF6A1E", "FFD23A"],
    trail="flames",
)
S[34]["rows"][5] = hx("FFC21F") + [0.5]
S[34]["paints"].append("FFC21F")
S[34]["gloss"].append(0.5)

if want("marble-run") or want("m"):
    m = Mesh()
    k = 38
    t = np.sin(np.linspace(-1, 1, k + 1) * PI / 2)
    tw = t * PI * 0.85 + 0.3
    L = 0.86 * np.sqrt(np.clip(1 - t**2, 0, 1)) ** 0.8
    us = [-1, -0.36, 0.36, 1]
    hs = [0, 0.9, 0.9, 0]
    X_ = np.stack([np.cos(tw), 0 * t, np.sin(tw)], -1)
    N_ = np.stack([-np.sin(tw), 0 * t, np.cos(tw)], -1)
    for g in (1, -1):
        for j in range(3):
            P = np.stack(
                [
                    X_ * (u * L)[:, None]
                    + N_ * (g * 0.10 * h * np.minimum(L * 3, 1))[:, None]
                    + np.array([0, 1.0, 0]) * (0.90 * t)[:, None]
                    for u, h in zip(us[j : j + 2], hs[j : j + 2])
                ],
                1,
            )
            n = np.stack([unit(N_ * g + X_ * u * 0.55) for u in us[j : j + 2]], 1)
            m.grid(P, normals=n, paint=2 + j)
    cubesphere(9, m=m)
    m.save("marble-run")
skin(
    35,
    "marble-run",
    ["CFF4FF", "FF3F63", "FFC61F", "2E7BFF"],
    mesh="marble-run",
    clear=0.88,
    through=0.2,
    rim=0.95,
    pose=(10, 20, -28),
    splat=["FF4D6D", "FFC93A"],
    trail="ribbon",
    squash=0.7,
)

if want("zebra-wave"):
    k = 5.0
    ph = TH * k * 2 + 1.25 * np.sin(PH * 3 + TH * 1.2) * np.sin(TH) ** 1.2
    gr = np.hypot(
        2 * k + 1.25 * 1.2 * np.cos(PH * 3 + TH * 1.2) * np.sin(TH),
        1.25 * 3 * np.cos(PH * 3 + TH * 1.2) * np.sin(TH) ** 0.2 * 0.9,
    )
    save("zebra-wave", sh(np.arcsin(np.sin(ph)) / gr))
skin(
    36,
    "zebra-wave",
    ["FFFFFF", "2B1D52"],
    relief=(0.012, 0, 0, 0),
    pose=(16, 10, -24),
    splat=["2B1D52", "FFFFFF"],
    trail="ribbon",
)

if want("grinning-pumpkin"):
    fc = D(0, 2)
    uv = flat(fc)
    e = [
        poly(
            uv,
            np.array([(-0.16, -0.10), (0.16, -0.10), (0.05, 0.17)]) * 1.05 + np.array([s * 0.33, 0.20])
            if s > 0
            else np.array([(-0.16, -0.10), (0.16, -0.10), (-0.05, 0.17)]) * 1.05 + np.array([-0.33, 0.20]),
            0.035,
        )
        for s in (-1, 1)
    ]
    no = poly(uv, [(-0.065, -0.04), (0.065, -0.04), (0, 0.07)], 0.025)
    u, v = uv
    mo = np.minimum(0.50 - np.hypot(u * 0.93, v - 0.10), np.hypot(u * 0.80, v - 0.30) - 0.46)
    mo = np.minimum(mo, 9)
    th = [
        poly(uv, [(x - 0.065, y + 0.10), (x + 0.065, y + 0.10), (x + 0.065, y - 0.085), (x - 0.065, y - 0.085)], 0.01)
        for x, y in ((-0.17, -0.16), (0.17, -0.16))
    ] + [poly(uv, [(-0.06, -0.42), (0.06, -0.42), (0.06, -0.27), (-0.06, -0.27)], 0.01)]
    mo = np.minimum(mo, -uni(*th))
    h = uni(*e, no, mo)
    gro = abs((PH * 5 / PI + 0.5) % 1 - 0.5)
    gd = 0.028 * np.sin(TH) - (gro) * PI / 5 * np.sin(TH)
    inner = np.clip(0.5 + (h - 0.045) * 7, 0, 1)
    save("grinning-pumpkin", sh(gd), sh(h + 0.045), sh(h), np.clip(0.5 + (h - 0.075) * 9 - 0.0, 0, 1) * (h > 0))
if want("grinning-pumpkin") or want("m"):

    def pk(q):
        ph = np.arctan2(q[..., 0], -q[..., 2])
        s = np.sqrt(np.clip(1 - q[..., 1] ** 2, 0, 1))
        d = 1 - 0.075 * (1 - abs(np.cos(ph * 5))) ** 1.6 * s
        y = q[..., 1]
        r = d
        return np.stack(
            [
                q[..., 0] * r * 1.04,
                y * 0.88 * d - 0.17 * np.exp(-((s / 0.30) ** 2)) * np.sign(y) * 0.9,
                q[..., 2] * r * 1.04,
            ],
            -1,
        )

    m = cubesphere(10, f=pk)
    blade(
        m,
        lambda t: np.stack([0.16 * t * t, 0.60 + 0.46 * t, 0.06 * t], -1),
        lambda t: 0.18 - 0.10 * np.sin(t * 2.2) + 0.04 * t - 0.11 * (t > 0.999),
        lambda t: 0.18 - 0.10 * np.sin(t * 2.2) + 0.04 * t - 0.11 * (t > 0.999),
        [0, 0, -1],
        ring=8,
        steps=6,
        paint=6,
    )
    m.save("grinning-pumpkin")
skin(
    1001,
    "grinning-pumpkin",
    ["FF8A14", "E56208", "B3400A", "FFC21F", "FFF4A0"],
    mesh="grinning-pumpkin",
    soft=(0.30, 0, 0, 0.5),
    relief=(0, -0.06, 0, 0),
    glow=(0, 0, 1, 1),
    burn=0.35,
    through=0.2,
    gloss=0.13,
    turns="upright",
    pose=(20, -6, 0),
    splat=["FF8A14", "FFE169"],
    trail="bats",
)
S[1001]["rows"][5] = hx("4F9A3A") + [0.4]
S[1001]["paints"].append("4F9A3A")
S[1001]["gloss"].append(0.4)

LEAF = [
    (0, 1.0),
    (0.13, 0.70),
    (0.30, 0.78),
    (0.25, 0.42),
    (0.52, 0.60),
    (0.57, 0.46),
    (0.92, 0.44),
    (0.78, 0.24),
    (0.88, 0.12),
    (0.42, -0.16),
    (0.48, -0.34),
    (0.07, -0.28),
    (0.045, -0.75),
]
LEAF = LEAF + [(-x, y) for x, y in LEAF[::-1][:-1]]
if want("maple"):
    r = np.random.RandomState(12)
    C = fib(22, 0.5)
    F = [[], [], [], []]
    order = []
    ch = [np.full(N * N, -9.0) for _ in range(4)]
    for i, c in enumerate(C):
        d = poly(flat(c, r.uniform(0, 360)), np.array(LEAF) * 0.58, 0.022)
        k = min(
            range(4),
            key=lambda q: sum(1 / np.arccos(np.clip(c @ C[j], -1, 1)) ** 2 for j in range(i) if order[j] == q)
            * [1.0, 0.7, 0.9, 1.6][q],
        )
        order.append(k)
        for j in range(4):
            if j != k:
                ch[j] = np.minimum(ch[j], -d - 0.016)
        ch[k] = np.maximum(ch[k], d)
    save("maple", *[sh(x) for x in ch])
skin(
    1002,
    "maple",
    ["8E1F2E", "E8352E", "FFB31F", "FF7A1F", "C9252F"],
    relief=(0.05, 0.05, 0.05, 0.05),
    gloss=0.42,
    pose=(10, 0, -8),
    splat=["E8482E", "FFB326"],
    trail="leaves",
)

if want("snow-globe") or want("m"):
    m = Mesh()
    snow = [(0, -0.95), (0.50, -0.80), (0.80, -0.52), (0.83, -0.44), (0.70, -0.36), (0.40, -0.25), (0, -0.20)]
    lathe(snow, 20, m, paint=2)
    lathe([(0.085, -0.30), (0.085, -0.10)], 8, m, paint=5)
    for y, r_, h_ in ((-0.22, 0.52, 0.46), (0.06, 0.42, 0.42), (0.32, 0.30, 0.38)):
        lathe([(0, y + 0.03), (r_, y), (r_ * 0.52, y + h_ * 0.5), (0.0, y + h_)], 14, m, paint=3)
    lathe(ell(0.095, 5), 8, m, at=(0, 0.74, 0), paint=4)
    cubesphere(9, m=m)
    m.save("snow-globe")
if want("snow-globe"):
    fl = uni(*[disc(p, r_) for p, r_ in zip(fib(46, 0.2), np.random.RandomState(3).uniform(0.026, 0.055, 46))])
    save("snow-globe", sh(fl))
skin(
    1003,
    "snow-globe",
    ["BFE9FF", "FFFFFF", "18A860", "FFD23A", "8A5A3C"],
    mesh="snow-globe",
    depth=0.18,
    clear=0.86,
    rim=0.95,
    drift=(0.12, 1.6),
    turns="upright",
    pose=(12, 0, 0),
    splat=["DFF4FF", "FFFFFF"],
    trail="snow",
    squash=0.8,
)

ids = sorted(S)


def engine(p):  # x, y, z in the game's order of rotation: about z, then x, then y
    a, b, c = np.radians(p)
    Rx = np.array([[1, 0, 0], [0, np.cos(a), -np.sin(a)], [0, np.sin(a), np.cos(a)]])
    Ry = np.array([[np.cos(b), 0, np.sin(b)], [0, 1, 0], [-np.sin(b), 0, np.cos(b)]])
    Rz = np.array([[np.cos(c), -np.sin(c), 0], [np.sin(c), np.cos(c), 0], [0, 0, 1]])
    R = Rx @ Rz @ Ry
    return [
        int(round(float(np.degrees(v))))
        for v in (np.arcsin(-R[1, 2]), np.arctan2(R[0, 2], R[2, 2]), np.arctan2(R[1, 0], R[1, 1]))
    ]


for k in ids:
    if k:
        S[k]["pose"] = engine(S[k]["pose"])
if want("ball"):
    cubesphere(11).save("ball")


def short(x):
    return int(x) if float(x) == int(x) else round(float(x), 3)


J = []
names = {}
for line in open(f"{HERE}/names.txt"):
    i, n = line.rstrip().split(" ", 1)
    names[int(i)] = n
for k in ids:
    s = S[k]
    o = dict(id=k, name=names[k])
    f = s["name"]
    if os.path.exists(f"{OUT}/skins/{f}.png"):
        o["pattern"] = f
    if s["mesh"] != "ball":
        o["mesh"] = s["mesh"]
    pa, gl = list(s["paints"]), list(s["gloss"])
    if s["rows"][5] != [1, 1, 1, 0.5]:  # a sixth paint: only for parts
        if len(pa) == 6:
            pass
        else:
            pa, gl = pa[:-1] + ["FFFFFF"] * (6 - len(pa)) + pa[-1:], gl[:-1] + [0.5] * (6 - len(gl)) + gl[-1:]
    o["paints"] = pa
    o["gloss"] = [short(x) for x in gl]
    for q in ("glow", "soft", "relief"):
        if any(s[q]):
            o[q] = [short(x) for x in s[q]]
    for q, d in (
        ("depth", 0),
        ("clear", 0),
        ("through", 0),
        ("sheen", 0),
        ("rim", 0.55),
        ("burn", 0.93),
        ("swell", 0),
        ("blur", 0),
    ):
        if s[q] != d:
            o[q] = short(s[q])
    for q in ("drift", "flutter"):
        if any(s[q]):
            o[q] = [short(x) for x in s[q]]
    if s["squash"] != 1:
        o["squash"] = short(s["squash"])
    if s["turns"] != "free":
        o["turns"] = s["turns"]
    o["pose"] = [short(x) for x in s["pose"]]
    o["splat"] = ["theme", "band"] if s["splat"] is None else ["ring"] if s["splat"] == "ring" else s["splat"]
    o["trail"] = s["trail"]
    J.append(o)
T = TRAILS
miss = {o["trail"] for o in J} - {t["name"] for t in T}
assert not miss, miss
open(f"{OUT}/skins/looks.json", "w").write(
    '{"skins": [\n'
    + ",\n".join("  " + json.dumps(o) for o in J)
    + '\n],\n"trails": [\n'
    + ",\n".join("  " + json.dumps(t) for t in T)
    + "\n]}\n"
)

# ---- small white pictures for trails ----
n = 256
g = (np.arange(n) + 0.5) / n * 2 - 1
u, v = np.meshgrid(g, -g)
uv = (u.ravel(), v.ravel())
px = 2 / n


def out(name, d, shade):
    a = np.clip(d / px + 0.5, 0, 1)
    s = np.clip(shade, 0, 1)
    im = np.stack([s * 255, s * 255, s * 255, a * 255], -1).reshape(n, n, 4).round().astype(np.uint8)
    Image.fromarray(im, "RGBA").save(f"{OUT}/sprites/{name}.png", optimize=True)


d = poly(uv, np.array(LEAF) * 0.80 + np.array([0, -0.08]), 0.035)
vein = np.minimum(abs(uv[0]), 1) - 0.02
rib = np.maximum.reduce(
    [
        0.018
        - np.hypot(
            uv[0] - a * np.clip((uv[0] * a + (uv[1] + 0.25) * b), 0, 0.62),
            uv[1] + 0.25 - b * np.clip((uv[0] * a + (uv[1] + 0.25) * b), 0, 0.62),
        )
        for a, b in ((0, 1), (0.72, 0.69), (-0.72, 0.69), (0.97, 0.25), (-0.97, 0.25))
    ]
)
out("leaf", d, 1 - 0.24 * np.clip(rib / px + 0.5, 0, 1))
half = [
    (0, 0.18),
    (0.06, 0.28),
    (0.14, 0.44),
    (0.20, 0.22),
    (0.34, 0.28),
    (0.54, 0.50),
    (0.95, 0.52),
    (0.90, 0.22),
    (0.80, -0.14),
    (0.64, 0.02),
    (0.50, -0.22),
    (0.34, -0.06),
    (0.22, -0.26),
    (0.11, -0.36),
    (0, -0.40),
]
d = poly(uv, half + [(-x, y) for x, y in half[::-1][1:-1]], 0.03)
eye = np.maximum(0.045 - np.hypot(uv[0] - 0.07, uv[1] - 0.17), 0.045 - np.hypot(uv[0] + 0.07, uv[1] - 0.17))
out("bat", d, 1 - 0.75 * np.clip(eye / px + 0.5, 0, 1))
r = np.hypot(*uv)
ring = 0.94 - r
inner = np.clip((r - 0.80) / 0.06, 0, 1)
hi = np.clip(
    (1 - np.hypot(((uv[0] + 0.42) + (uv[1] - 0.42)) / 1.414 / 0.24, ((uv[0] + 0.42) - (uv[1] - 0.42)) / 1.414 / 0.10))
    * 12,
    0,
    1,
)
a = np.clip(ring / px + 0.5, 0, 1) * np.maximum(np.maximum(0.30 + 0.70 * inner, hi), 0)
s = np.ones(n * n)
Image.fromarray((np.stack([s, s, s, a], -1) * 255).reshape(n, n, 4).round().astype(np.uint8), "RGBA").save(
    f"{OUT}/sprites/bubble.png", optimize=True
)
st = poly(uv, np.array(star(5, 0.46, 0.24)), 0.03)
gro = np.clip((0.035 - abs(r - 0.74)) / px + 0.5, 0, 1)
out("coin", ring, 1 - 0.22 * gro - 0.16 * np.clip(st / px + 0.5, 0, 1))
