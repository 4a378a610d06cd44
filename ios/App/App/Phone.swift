import AuthenticationServices
import AVFoundation
import Capacitor
import CoreLocation
import LinkPresentation
import MapKit
import Photos
import UIKit

/// What the app asks of the phone beside Capacitor's own plugins; src/platform/phone.ts says what each method is for.
@objc(PhonePlugin)
public class PhonePlugin: CAPPlugin, CAPBridgedPlugin {
    public let identifier = "PhonePlugin"
    public let jsName = "Phone"
    public let pluginMethods: [CAPPluginMethod] = [
        CAPPluginMethod(name: "hideStartPicture", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "pushService", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "openSettings", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "permission", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "locationEnabled", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "addressOf", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "placesNamed", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "saveToAlbum", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "openDocument", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "outsideProviders", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "outsideLogin", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "outsideUser", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "openMiniProgram", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "shareToWeixin", returnType: CAPPluginReturnPromise)
    ]

    @objc func hideStartPicture(_ call: CAPPluginCall) {
        DispatchQueue.main.async {
            (self.bridge?.viewController as? AppViewController)?.hideStartPicture()
            call.resolve()
        }
    }

    /// Apple's own, for which an iPhone registers without harm even where the build may not use it.
    @objc func pushService(_ call: CAPPluginCall) {
        call.resolve(["available": true])
    }

    @objc func openSettings(_ call: CAPPluginCall) {
        DispatchQueue.main.async {
            var page = UIApplication.openSettingsURLString
            if #available(iOS 16.0, *), call.getString("page") == "notifications" {
                page = UIApplication.openNotificationSettingsURLString
            }
            guard let url = URL(string: page) else { return call.reject("no such page") }
            UIApplication.shared.open(url) { _ in call.resolve() }
        }
    }

    /// The system asks by itself when a service is first used, so that only a "no" counts.
    @objc func permission(_ call: CAPPluginCall) {
        var refused = false
        switch call.getString("name") {
        case "location":
            refused = [.denied, .restricted].contains(CLLocationManager().authorizationStatus)
        case "camera":
            refused = [.denied, .restricted].contains(AVCaptureDevice.authorizationStatus(for: .video))
        default:
            break
        }
        call.resolve(["granted": !refused])
    }

    // MARK: - Places

    @objc func locationEnabled(_ call: CAPPluginCall) {
        call.resolve(["enabled": CLLocationManager.locationServicesEnabled()])
    }

    @objc func addressOf(_ call: CAPPluginCall) {
        let point = CLLocation(latitude: call.getDouble("latitude") ?? 0, longitude: call.getDouble("longitude") ?? 0)
        CLGeocoder().reverseGeocodeLocation(point, preferredLocale: Locale(identifier: "zh_CN")) { places, error in
            guard let place = places?.first else {
                return call.reject(error?.localizedDescription ?? "no address")
            }
            call.resolve([
                "country": place.country ?? "",
                "province": place.administrativeArea ?? "",
                "city": place.locality ?? "",
                "district": place.subLocality ?? "",
                "street": place.thoroughfare ?? "",
                "streetNum": place.subThoroughfare ?? "",
                "poiName": place.name ?? ""
            ])
        }
    }

    @objc func placesNamed(_ call: CAPPluginCall) {
        let text = call.getString("text") ?? ""
        let request = MKLocalSearch.Request()
        request.naturalLanguageQuery = text
        MKLocalSearch(request: request).start { answer, error in
            // That nothing bears the name is an answer too.
            if let error = error, (error as? MKError)?.code != .placemarkNotFound {
                return call.reject(error.localizedDescription)
            }
            let places: [JSObject] = (answer?.mapItems ?? []).map { item in
                let place = item.placemark
                var parts = [place.administrativeArea, place.locality, place.subLocality, place.thoroughfare, place.subThoroughfare]
                // A city that is its own province is named once.
                if place.administrativeArea == place.locality { parts.removeFirst() }
                return [
                    "name": item.name ?? text,
                    "address": parts.compactMap { $0 }.joined(),
                    "latitude": place.coordinate.latitude,
                    "longitude": place.coordinate.longitude
                ]
            }
            call.resolve(["places": places])
        }
    }

    // MARK: - Files

    @objc func saveToAlbum(_ call: CAPPluginCall) {
        guard let picture = file(call.getString("path")) else { return call.reject("no such file") }
        PHPhotoLibrary.requestAuthorization(for: .addOnly) { status in
            guard status == .authorized || status == .limited else { return call.reject("the user does not allow it") }
            PHPhotoLibrary.shared().performChanges {
                _ = PHAssetChangeRequest.creationRequestForAssetFromImage(atFileURL: picture)
            } completionHandler: { saved, error in
                if saved { call.resolve() } else { call.reject(error?.localizedDescription ?? "not saved") }
            }
        }
    }

    /// Kept while the document is shown.
    private var preview: UIDocumentInteractionController?

    @objc func openDocument(_ call: CAPPluginCall) {
        guard let document = file(call.getString("path")) else { return call.reject("no such file") }
        DispatchQueue.main.async {
            let preview = UIDocumentInteractionController(url: document)
            preview.delegate = self
            self.preview = preview
            if preview.presentPreview(animated: true) { call.resolve() } else { call.reject("no preview for this") }
        }
    }

    private func file(_ address: String?) -> URL? {
        guard let url = address.flatMap(URL.init(string:)), url.isFileURL,
              FileManager.default.fileExists(atPath: url.path) else { return nil }
        return url
    }

    // MARK: - Apple and WeChat
    // WeChat's own kit is not part of this project: with it, its login and mini programs are put in here, and shares go
    // straight to the friend or the moments that `scene` names. Until then the system asks who is to get them.

    @objc func outsideProviders(_ call: CAPPluginCall) {
        call.resolve(["providers": ["apple"]])
    }

    private var login: CAPPluginCall?
    private var user: JSObject = [:]

    @objc func outsideLogin(_ call: CAPPluginCall) {
        guard call.getString("provider") == "apple" else { return call.unavailable("暂不支持微信登录") }
        let request = ASAuthorizationAppleIDProvider().createRequest()
        request.requestedScopes = [.fullName, .email]
        DispatchQueue.main.async {
            self.login?.reject("已取消授权")
            self.login = call
            let controller = ASAuthorizationController(authorizationRequests: [request])
            controller.delegate = self
            controller.presentationContextProvider = self
            controller.performRequests()
        }
    }

    /// Apple tells name and address with the first login only.
    @objc func outsideUser(_ call: CAPPluginCall) {
        DispatchQueue.main.async { call.resolve(self.user) }
    }

    @objc func openMiniProgram(_ call: CAPPluginCall) {
        call.unavailable("no mini programs without WeChat's kit")
    }

    @objc func shareToWeixin(_ call: CAPPluginCall) {
        let title = call.getString("title") ?? ""
        let picture = file(call.getString("picture")).flatMap { UIImage(contentsOfFile: $0.path) }
        let content: Any
        if let link = call.getString("link").flatMap(URL.init(string:)) {
            content = link
        } else if let picture = picture {
            content = picture
        } else {
            return call.reject("nothing to share")
        }
        DispatchQueue.main.async {
            let shared = Shared(content: content, title: title, picture: picture)
            let sheet = UIActivityViewController(activityItems: [shared], applicationActivities: nil)
            self.bridge?.viewController?.present(sheet, animated: true) { call.resolve() }
        }
    }
}

extension PhonePlugin: UIDocumentInteractionControllerDelegate {
    public func documentInteractionControllerViewControllerForPreview(_ controller: UIDocumentInteractionController) -> UIViewController {
        return bridge?.viewController ?? UIViewController()
    }
}

extension PhonePlugin: ASAuthorizationControllerDelegate, ASAuthorizationControllerPresentationContextProviding {
    public func presentationAnchor(for controller: ASAuthorizationController) -> ASPresentationAnchor {
        return bridge?.viewController?.view.window ?? ASPresentationAnchor()
    }

    public func authorizationController(controller: ASAuthorizationController, didCompleteWithAuthorization authorization: ASAuthorization) {
        guard let member = authorization.credential as? ASAuthorizationAppleIDCredential,
              let proof = member.identityToken.flatMap({ String(data: $0, encoding: .utf8) }) else {
            return endLogin { $0.reject("登录失败") }
        }
        let name = [member.fullName?.familyName, member.fullName?.givenName].compactMap { $0 }.joined()
        user = ["openid": member.user, "nickName": name, "email": member.email ?? ""]
        endLogin { $0.resolve(["openid": member.user, "authResult": proof]) }
    }

    public func authorizationController(controller: ASAuthorizationController, didCompleteWithError error: Error) {
        let isCancelled = (error as? ASAuthorizationError)?.code == .canceled
        endLogin { $0.reject(isCancelled ? "已取消授权" : "登录失败") }
    }

    private func endLogin(_ answer: (CAPPluginCall) -> Void) {
        if let call = login { answer(call) }
        login = nil
    }
}

/// A link or a picture, with what the user sees of it while he chooses who gets it.
private class Shared: NSObject, UIActivityItemSource {
    let content: Any
    let preview = LPLinkMetadata()

    init(content: Any, title: String, picture: UIImage?) {
        self.content = content
        super.init()
        preview.title = title
        preview.originalURL = content as? URL
        preview.imageProvider = picture.map { NSItemProvider(object: $0) }
    }

    func activityViewControllerPlaceholderItem(_ controller: UIActivityViewController) -> Any {
        return content
    }

    func activityViewController(_ controller: UIActivityViewController, itemForActivityType activityType: UIActivity.ActivityType?) -> Any? {
        return content
    }

    func activityViewControllerLinkMetadata(_ controller: UIActivityViewController) -> LPLinkMetadata? {
        return preview
    }
}
